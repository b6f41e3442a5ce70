/*
 * Fills the app's database with dated form entries and then reads them back in two ways: through
 * the record services, and as bare column reads on the connection. fillYear has to run first,
 * since it opens the database that the readers use. readMonth and askMonth cover the same days,
 * and readYear and askYear the same form and the same year, which makes each pair comparable.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, dayEnd, dayStart, monthStart, today } from '#app/base/time.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { initApps } from '#app/services/apps/catalogue.ts'
import { formRecords, formRecordsOfDays, viewOfDay } from '#app/services/records/day-view.ts'
import { valuesOfForm } from '#app/services/records/form-values.ts'
import { connection } from '#app/store/connection.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'

const calendar = { uuid: 7 }
const portion = 500
const entries = {
  baby_bottle: { category: '配方奶', sub_weight: '120', time: '08:05' },
  baby_diaper: { diaper: '嘘嘘', time: '08:05' },
  baby_sleep: { sleep: { start_timer: '2026-05-02 08:00:00', end_timer: '2026-05-02 09:00:00' } },
  drinking_water: { water: '200', time: '08:05' },
  temperature: { temperature: '36.6', time: '08:05' },
  weight: { weight: '8.1', time: '08:05' },
}
const formNames = Object.keys(entries) as (keyof typeof entries)[]

/** A year of entries of six types. */
export async function fillYear(count: number) {
  await temporalReady
  await openDatabase(() => {})
  await openMirrors()
  await initApps()
  const newRecord = (index: number) => {
    const formName = formNames[index % formNames.length]!
    // Days wrap after 365, so entry 400 lies 35 days back and, as 400 % 6 is 4, is a temperature.
    // 365 and 6 share no divisor, so 2,190 entries give each day all six forms.
    const date = `${add(today(), { days: -(index % 365) })} 08:05:00.000000`
    const content = { calendarUuid: calendar.uuid, date, formName, dataString: JSON.stringify(entries[formName]) }
    return DbMenstruation.of({ ...content, uuid: generateUniqueId2(), remoteId: index + 1, isSync: true })
  }
  for (let first = 0; first < count; first += portion) {
    // The last portion may be shorter: 1,200 entries are saved as 500, 500 and 200.
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newRecord(first + index)), { isSync: false, silent: true })
  }
}

const year = { start: dayStart(add(today(), { days: -365 })), end: dayEnd(today()) }
const monthBefore = add(monthStart(today()), { months: -1 })

/** What the history asks for when another month is opened: its days, and the entries of one. */
export async function readMonth() {
  // monthBefore is the first of the previous month, so this is its tenth.
  const day = add(monthBefore, { days: 9 })
  const marks = formRecordsOfDays(calendar, monthBefore, add(monthBefore, { days: 30 })).countBy('date', 10)
  return [viewOfDay(await formRecordsOfDays(calendar, day).find()), await marks].length
}

export const readYear = () => valuesOfForm({ calendarUuid: calendar.uuid, formName: 'baby_bottle', ...year })

/**
 * Takes only the condition out of the query and reads two columns with it; the answer is the
 * number of rows.
 */
const ask = async (query: ReturnType<typeof formRecords>) => {
  const columns = ['date', 'dataString']
  return (await connection().read(query.data, { columns })).length
}

/** The same rows as the database has them. */
export const askMonth = () => ask(formRecordsOfDays(calendar, monthBefore, add(monthBefore, { days: 30 })))
export const askYear = () =>
  ask(dbMenstruations.where({ calendarUuid: calendar.uuid, formName: 'baby_bottle' }, ({ date }) => date.between(year.start, year.end)))
