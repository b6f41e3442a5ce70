/*
 * Defines two pages for editing a name. They share one view, so the controller alone supplies the
 * wording and the way of storing.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { ChangeCalendarnameController } from './change-calendarname-controller.ts'
import { ChangeUsernameController } from './change-username-controller.ts'

const view = () => import('./NameView.vue')

export const calendarNamePage = definePage({ name: 'change-calendar-name', controller: ChangeCalendarnameController, view })
export const userNamePage = definePage({ name: 'change-user-name', controller: ChangeUsernameController, view })
