import { dayOf, type Day, type WallTime } from '#app/base/time.ts'
import { dbApps, type DbApps } from '#app/data/apps/db-apps.ts'
import { isChoice } from '#app/data/apps/record-form.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { countedOf, formRecords } from './day-view.ts'

/** What was entered in a form on one day. */
export interface DayValues {
  day: Day
  count: number
  /** Of its numbers; in seconds for whatever lasts. */
  sum: number
  /** How often each answer was chosen. */
  choices: Record<string, number>
}

interface Wanted {
  calendarUuid: number
  formName: string
  /** Both ends belong to it. */
  start: WallTime
  end: WallTime
}

/** The days on which the form was filled in, the earliest first. They are added up in the database: no record travels. */
export const valuesOfForm = defineProcedure('valuesOfForm', (tx, { calendarUuid, formName, start, end }: Wanted) => {
  const app = tx.first(dbApps.where({ formName }))
  const records = formRecords({ uuid: calendarUuid }, [formName]).where(({ date }) => date.between(start, end))
  const days = Map.groupBy(tx.find(records.sort('date')), ({ date }) => dayOf(date!))
  return [...days].map(([day, records]) => addUp(day, countedOf(records, app), app))
})

function addUp(day: Day, records: DbMenstruation[], app?: DbApps): DayValues {
  const values: DayValues = { day, count: records.length, sum: 0, choices: {} }
  for (const record of records) {
    values.sum += amountOf(record, app)
    for (const choice of choicesOf(record, app)) values.choices[choice] = (values.choices[choice] ?? 0) + 1
  }
  return values
}

function amountOf(record: DbMenstruation, app?: DbApps) {
  const context = record.getFormContext(app)
  return context.getCalculateTotalAmount() ?? context.getNum() ?? 0
}

function choicesOf(record: DbMenstruation, app?: DbApps): string[] {
  const chosen = app && isChoice(app) ? record.getValueFor(app.formName) : undefined
  return [chosen ?? []].flat().map(String)
}
