import { afterwards } from '#app/kit/afterwards.ts'

export { hearRewards } from './growth/rewards/hear-rewards.ts'
export { showOperationsView } from './growth/tasks/show-operations-view.ts'
/** Stands only above a text that is written for a task. */
export const OperationsItemTaskView = afterwards(async () => (await import('./growth/tasks/OperationsItemTaskView.vue')).default)
