import { toMap } from '#app/base/json.ts'
import { dayOf, type Day, type WallTime } from '#app/base/time.ts'
import { dbApps, type DbApps } from '#app/data/apps/db-apps.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { defineProcedure } from '#app/store/procedure.ts'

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
  const records = dbMenstruations.where({ calendarUuid, isDelete: false }, ({ date }) => date.between(start, end))
  const days = new Map<Day, DayValues>()
  for (const record of tx.find(records.where(({ words }) => words.has(formName)).sort('date'))) {
    const day = dayOf(record.date!)
    const values = days.get(day) ?? { day, count: 0, sum: 0, choices: {} }
    days.set(day, values)
    values.count++
    values.sum += amountOf(record, app)
    for (const choice of choicesOf(record, app)) values.choices[choice] = (values.choices[choice] ?? 0) + 1
  }
  return [...days.values()]
})

function amountOf(record: DbMenstruation, app?: DbApps) {
  const context = record.getFormContext(app)
  return context.getCalculateTotalAmount() ?? context.getNum() ?? 0
}

function choicesOf(record: DbMenstruation, app?: DbApps): string[] {
  const isChoice = toMap(app?.getAttr('record_form'))?.form_options !== undefined
  const chosen = isChoice ? record.getValueFor(app!.formName) : undefined
  return [chosen ?? []].flat().map(String)
}
