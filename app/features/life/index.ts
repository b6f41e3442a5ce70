export { default as DigiGraphView } from './DigiGraphView.vue'
