import { rememberChild } from '#app/services/calendars/chosen-child.ts'
import type { Member } from './calendar-source.ts'
import type { BaseController } from './controller.ts'
import { toNamed } from './navigation/routes.ts'

/** For a calendar that the user has chosen, joined or made: the page on which he did turns to it, or else its tools open. */
export function chooseCalendar(member: Member, page: BaseController) {
  rememberChild(member)
  if (!page.turnToCalendar(member)) void toNamed('/home/menstruation', { arguments: { current: member } })
}
