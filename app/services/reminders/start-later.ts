export { followReminders as start } from './follow-reminders.ts'
