export type { Joining } from './joining/join-controller.ts'
export { showInviteCalendarDialog, showScannedCalendar } from './joining/join-dialog.ts'
