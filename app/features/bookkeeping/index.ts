export { default as AccountingDialogView } from './book/AccountingDialogView.vue'
