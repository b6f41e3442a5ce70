import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { definePage } from '#app/kit/navigation/page.ts'

const invitation = definePage({ name: 'invitation', view: () => import('./InvitationView.vue') })

/** Shows how others get into the calendar, as a picture to share. */
export const showInvitation = (member: DbCalendarUserIndex) => showDialog(invitation, { props: { member } })
