export { showInviteCalendarDialog, showScannedCalendar } from './joining/join-dialog.ts'
