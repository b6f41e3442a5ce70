import { toList, toMap, toText, type JsonMap } from '#app/base/json.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from './db-menstruation.ts'

/** The part of a list entry that a form field gives. */
type Role = 'title' | 'sub_title'

/** What the record holds under the field that the type's form marks with the role. */
export function listValue({ data, app }: { data?: DbMenstruation; app?: DbApps }, role: Role): unknown {
  const key = app && listKey(app, role)
  return key === undefined ? undefined : data?.getValueFor(key)
}

/** Where records hold it; an entry's time is no value. */
export function listKey(app: DbApps, role: Role) {
  const form = app.getAttr('record_form', toMap)
  const field = toList<JsonMap>(form?.form_list).find(({ form_category }) => form_category === role)
  const key = toText(field?.from_identify)
  return key === 'time' ? undefined : key
}
