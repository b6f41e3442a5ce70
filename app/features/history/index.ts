export { default as BabyCardView } from './baby/BabyCardView.vue'
export { default as DayHistory } from './day/DayHistory.vue'
export { default as DayPages } from './record/DayPages.vue'
export { DayPagesController } from './record/day-pages-controller.ts'
