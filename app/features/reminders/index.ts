export { showRemindDialog, showRemindRepeatDialog } from './pickers.ts'
