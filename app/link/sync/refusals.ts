import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { syncError } from '#app/data/tag/sync-error.ts'
import { UserProvider } from '../http/user-provider.ts'
import { ofLoginUser } from './own-rows.ts'

/** What the server says of a tag whose name it already has. */
export const nameIsTaken = 'tag exists'

/** What it says of a place in a calendar that somebody else has changed on this phone, and that waits for him. */
export const notYours = '只有日历的主人和成员自己能修改'

/** What the server says to whoever is no member of a calendar, or when it doesn't know that. */
export const noMember = '你不是这个日历的成员'

/** Nobody removes a calendar's owner: where he counts as a stranger, the server has lost it. Answers whether it gets it back. */
export async function bringBackCalendar(uuid: number) {
  const userId = getUserId()
  const calendar = await dbAppsCalendars.where({ uuid, userId, isDelete: false }).first()
  if (!calendar || calendar.isError) return false
  const place = await dbCalendarUserIndexs.where({ calendarUuid: uuid, userId, isDelete: false }).first()
  for (const row of [calendar, place]) if (row?.isSync) await row.save()
  return true
}

/** Tags whose names are taken at the server become those; whatever else was refused waits for its user. */
export async function resolveRefusals() {
  const refused = dbTags.where({ isError: true, error: nameIsTaken }, ...(await ofLoginUser())(DbTags.typeName))
  for (const tag of await refused.find()) {
    try {
      await syncError(tag, fetchTag)
    } catch (error) {
      debugLog(`The tag ${tag.name} is still on its own`, { error, tag: 'sync' })
    }
  }
}

const fetchTag = async (tag: DbTags) => (await UserProvider.instance.getTagDetail(tag)).shouldBind(DbTags, 'tag')
