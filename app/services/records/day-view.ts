import { dayEnd, dayStart, type Day } from '#app/base/time.ts'
import { apps, getAppFormName, type DbApps } from '#app/data/apps/db-apps.ts'
import { hasRecordForm, isChoice } from '#app/data/apps/record-form.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** What was entered on one day into the form of one type. */
export interface Entered {
  app: DbApps
  /** By time; a choice has one. */
  records: DbMenstruation[]
  /** `[{ data: { sub_weight: '120', time: '08:05' } }, …]`, or what was chosen: `'开心'`, `['散步', '跑步']`. */
  value: unknown
}

/** By form name. */
export type DayView = ReadonlyMap<string, Entered>

/** What was entered into these forms, or into any: no spoken record, diary page or expense. */
export const formRecords = ({ uuid }: { uuid: number }, formNames = formNamesOf(apps.all)) =>
  dbMenstruations.where({ calendarUuid: uuid, isDelete: false }, ({ formName }) => formName.isIn(formNames))

const formNamesOf = (types: readonly DbApps[]) => types.filter(hasRecordForm).map(({ formName }) => formName)

/** Both days belong to the range. */
export const formRecordsOfDays = (calendar: { uuid: number }, from: Day, to = from, formNames?: string[]) =>
  formRecords(calendar, formNames).where(({ date }) => date.between(dayStart(from), dayEnd(to)))

/** Reads one day's records of `formRecords`. Whatever shows, loads or counts entries sees them like this. */
export function viewOfDay(records: readonly DbMenstruation[]): DayView {
  const types = Map.groupBy(records, ({ formName }) => formName)
  return new Map([...types].map(([formName, records]) => [formName, read(records, getAppFormName(formName)!)]))
}

function read(records: DbMenstruation[], app: DbApps): Entered {
  const counted = countedOf(records, app)
  const value = isChoice(app) ? counted[0]!.getValueFor(app.formName) : counted.map(({ data }) => ({ data }))
  return { app, records: counted, value }
}

/** Those of one type and day that count. Two phones can choose apart: the later choice holds, on both. */
export function countedOf<T extends Timed>(records: readonly T[], app?: DbApps): T[] {
  if (app && isChoice(app)) return records.toSorted(by('updatedAt')).slice(-1)
  return records.toSorted(by('date'))
}

type Timed = Pick<DbMenstruation, 'date' | 'updatedAt' | 'uuid'>

/** All phones have the same order. */
const by = (key: 'date' | 'updatedAt') => (one: Timed, other: Timed) =>
  one[key]! < other[key]! ? -1 : one[key]! > other[key]! ? 1 : one.uuid - other.uuid
