export { followReminders as startLater } from './follow-reminders.ts'
