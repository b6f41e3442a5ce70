import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'

const key = 'storageModes'

/** By the uuids of the calendars: which modes the user has chosen on this phone, or been told of. */
const known = () => cacheNow<Record<string, StorageMode>>(key) ?? {}

export const knowMode = (calendar: DbAppsCalendar) =>
  cacheSet(key, { ...known(), [calendar.uuid]: calendar.getStorageModel() })

/** The user's place in a calendar that has another mode than he knows. */
export const findNewMode = () =>
  getUserRoles().find(({ calendar }) => calendar.getStorageModel() !== (known()[calendar.uuid] ?? StorageMode.cloud))
