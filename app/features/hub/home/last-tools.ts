import { addUserId } from '#app/base/login.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { preferences } from '#app/platform/preferences.ts'
import { getMainCurrent, getUserRoles } from '#app/services/calendars/user-calendars.ts'

const key = () => addUserId('toolsCalendar')

/** Whose tools the user has chosen last; his own until then, and when he has left the other calendar. */
export const lastTools = () => getUserRoles().find(({ uuid }) => uuid === preferences.number(key())) ?? getMainCurrent()

export const keepLastTools = ({ uuid }: Member) => preferences.set(key(), uuid)
