import { toList, toMap, type JsonMap } from '#app/base/json.ts'
import { apps, type DbApps } from './db-apps.ts'

const choiceKinds: unknown[] = ['radio', 'muti_radio']

const formOf = (app: DbApps) => app.getAttr('record_form', toMap)

const kindOf = (app: DbApps) => formOf(app)?.form_text_type

/** Whether users enter records of this type into a form. */
export const hasRecordForm = (app: DbApps) => Boolean(kindOf(app))

/** A day has one answer, which lies under the form's name; of everything else it has any number of entries. */
export const isChoice = (app: DbApps) => choiceKinds.includes(kindOf(app))

const timerKinds: unknown[] = ['baby_puru', 'sleep']

/** Whether an entry can be left running. */
export function hasTimer(app: DbApps) {
  const form = formOf(app)
  return [form, ...toList<JsonMap>(form?.form_list)].some((field) => timerKinds.includes(field?.form_text_type))
}

/** The tabs in which a day's records are entered; the cycle has pages of its own. */
export const getTabApps = () =>
  apps.all
    .filter(({ isCate, formName }) => isCate === 1 && formName !== 'menstruation_settings')
    .toSorted((one, other) => one.sort - other.sort)

/** The types that are entered with this one. A choice that lies in several tabs belongs to the first of them. */
export function getEnteredTypes(app: DbApps) {
  const tabs = getTabApps()
  const before = tabs.slice(0, Math.max(tabs.indexOf(app), 0))
  return app.getSubApps().filter((type) => !isChoice(type) || !before.some(({ children }) => children.includes(type.id)))
}
