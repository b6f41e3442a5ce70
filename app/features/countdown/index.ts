export type { CountdownDays } from './days/countdown-days-controller.ts'
