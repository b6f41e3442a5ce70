export { HeatController, HeatDimension } from './heat/heat-controller.ts'
export { default as HeatView } from './heat/HeatView.vue'
