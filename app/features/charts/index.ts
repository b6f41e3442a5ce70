export { HeatController, HeatDimension } from './heat/heat-controller.ts'
export { default as HeatView } from './heat/HeatView.vue'
export { getColorForIntensity, HeatIntensity } from './heat/intensity.ts'
export type { DateRange } from './heat/periods.ts'
