export { DayHistoryController } from './day/day-history-controller.ts'
export { default as DayHistory } from './day/DayHistory.vue'
export { default as BabyCardView } from './baby/BabyCardView.vue'
