export { default as CountdownTopic } from './days/CountdownTopic.vue'
export type { CountdownDays } from './days/countdown-days-controller.ts'
