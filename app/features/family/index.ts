export { showInviteCalendarDialog, showScannedCalendar } from './joining/join-dialog.ts'
export { default as CalendarsView } from './calendars/CalendarsView.vue'
