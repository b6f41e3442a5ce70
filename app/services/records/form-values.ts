import { toMap, toReal, type JsonMap } from '#app/base/json.ts'
import { dayOf, type Day, type WallTime } from '#app/base/time.ts'
import { dbApps, type DbApps } from '#app/data/apps/db-apps.ts'
import { isChoice } from '#app/data/apps/record-form.ts'
import { listKey } from '#app/data/menstruation/list-value.ts'
import { fromForm } from '#app/data/menstruation/payload-record.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { chosenIn, formRecords, orderOf } from './day-view.ts'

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
  const days = Map.groupBy(tx.pick(records.sort('date'), 'date', 'updatedAt', 'uuid', 'dataString'), ({ date }) => dayOf(date!))
  const read = app && (isChoice(app) ? choiceReader(app) : amountReader(app))
  return [...days].map(([day, records]) => {
    const entries = orderOf(records, app).map(({ dataString }) => toMap(dataString) ?? {})
    return addUp(day, app && isChoice(app) ? [{ [formName]: chosenIn(entries, formName) }] : entries, read)
  })
})

/** What one entry adds to its day. */
type Read = (data: JsonMap) => { amount?: number; choices?: string[] }

function addUp(day: Day, entries: JsonMap[], read: Read = () => ({})): DayValues {
  const values: DayValues = { day, count: entries.length, sum: 0, choices: {} }
  for (const { amount = 0, choices = [] } of entries.map(read)) {
    values.sum += amount
    for (const choice of choices) values.choices[choice] = (values.choices[choice] ?? 0) + 1
  }
  return values
}

const choiceReader = ({ formName }: DbApps): Read => (data) => ({ choices: [data[formName] ?? []].flat().map(String) })

/** A year has many thousand entries: none of them becomes a record. */
function amountReader(app: DbApps): Read {
  const readContext = fromForm(app.formName)
  const key = listKey(app, 'title')
  return (data) => ({ amount: readContext(data).getCalculateTotalAmount() ?? toReal(key && data[key]) })
}
