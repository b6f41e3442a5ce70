export { hearRewards } from './growth/rewards/hear-rewards.ts'
export { showOperationsView } from './growth/tasks/show-operations-view.ts'
export { default as OperationsItemTaskView } from './growth/tasks/OperationsItemTaskView.vue'
