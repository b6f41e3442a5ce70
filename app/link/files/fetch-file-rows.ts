import { isJsonMap, toInteger, toList, toMap, toText, writeJson, type JsonMap } from '#app/base/json.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { keepNeededFiles } from '#app/data/file/needed-files.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import { paths } from '#protocol/names.ts'
import { UploadProvider } from '../http/upload-provider.ts'
import { mergeBatch } from '../sync/merge-batch.ts'

const timesKey = 'photo_sync_times'

/** The latest time up to which each calendar's file records have come, by the calendar's number. */
type Times = Record<string, string>

/**
 * Fetches the next file records of all calendars and answers how many the server still has. The times are those of
 * the records that came: the phone's own uploads are later than what others sent meanwhile.
 */
export async function syncPhotos(): Promise<number> {
  const known = (await cacheGet<Times>(timesKey)) ?? {}
  const calendarIds = new Set((await dbCalendarUserIndexs.where().values('calendarId')).filter(Boolean))
  const asked = Object.fromEntries([...calendarIds].map((id) => [id, known[id] ?? '']))
  const reply = await ask(asked)
  const { [DbFileInfo.typeName]: files, total } = toMap(await reply.responseMessage()) ?? {}
  const rows = toList(files).filter(isJsonMap)
  if (!rows.length) return 0
  await mergeBatch({ table: DbFileInfo.typeName, data: rows }, {})
  await keepNeededFiles(rows.filter((row) => row.is_delete).map(({ uuid }) => toInteger(uuid) ?? 0))
  await cacheSet(timesKey, { ...known, ...latestTimes(rows) })
  return Object.values(toMap(total) ?? {}).reduce<number>((sum, left) => sum + (toInteger(left) ?? 0), 0)
}

/** Only lists travel: a lost answer must not hold up the sync for as long as a film may take. */
const ask = (times: Times) =>
  UploadProvider.instance.postForMessage(
    paths.syncPhoto,
    { last_update_time: writeJson(times) },
    { isBackground: true, timeout: 30_000 },
  )

function latestTimes(rows: JsonMap[]): Times {
  const times: Times = {}
  for (const { calendar_id, updated_at } of rows) {
    const [id, time] = [String(calendar_id), toText(updated_at) ?? '']
    if (time > (times[id] ?? '')) times[id] = time
  }
  return times
}
