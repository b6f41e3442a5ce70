import type { JsonMap } from '#app/base/json.ts'
import { dayEnd, dayStart, type Day } from '#app/base/time.ts'
import { apps, getAppFormName, type DbApps } from '#app/data/apps/db-apps.ts'
import { hasRecordForm, isChoice } from '#app/data/apps/record-form.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** What was entered on one day into the form of one type. */
export interface Entered {
  app: DbApps
  /** By time; those of a choice, which several phones may have made apart, the latest last. */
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
  const inOrder = orderOf(records, app)
  const entries = inOrder.map(({ data }) => data)
  return { app, records: inOrder, value: isChoice(app) ? chosenIn(entries, app.formName) : entries.map((data) => ({ data })) }
}

/** A day has one choice: all that several phones have ticked apart, or of one answer the latest. The entries are in their order. */
export function chosenIn(entries: readonly JsonMap[], formName: string): unknown {
  const last = entries.at(-1)?.[formName]
  return Array.isArray(last) ? [...new Set(entries.flatMap((data) => data[formName] ?? []))] : last
}

export const orderOf = <T extends Timed>(records: readonly T[], app?: DbApps) =>
  records.toSorted(by(app && isChoice(app) ? 'updatedAt' : 'date'))

type Timed = Pick<DbMenstruation, 'date' | 'updatedAt' | 'uuid'>

/** All phones have the same order. */
const by = (key: 'date' | 'updatedAt') => (one: Timed, other: Timed) =>
  one[key]! < other[key]! ? -1 : one[key]! > other[key]! ? 1 : one.uuid - other.uuid
