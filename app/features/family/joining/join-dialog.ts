import { showDialog } from '#app/kit/dialog/dialog.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { JoinController, type Joining } from './join-controller.ts'

const joinDialog = definePage({ name: 'join-calendar', controller: JoinController, view: () => import('./JoinDialog.vue') })

/** Asks for the code of an invitation and joins its calendar; answers with the user's place in it. */
export async function showInviteCalendarDialog(joining: Pick<Joining, 'styles'> = {}) {
  const answer = await showDialog(joinDialog, { argv: joining })
  return answer === 'own' ? undefined : answer
}

/** Joins the calendar of an invitation that was scanned; answers with the user's place in it, or `own`. */
export const showScannedCalendar = (joining: Required<Pick<Joining, 'invitation'>> & Joining) =>
  showDialog(joinDialog, { argv: joining, isPersistent: true })
