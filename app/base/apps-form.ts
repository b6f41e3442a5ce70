import { toText, type JsonMap } from './json.ts'

/** The settings form of a record type: what kind of value it sets, and the values chosen so far. */
export class AppsForm {
  type?: 'date_day' | 'radio' | 'date_calendar' | 'turn'
  enabled?: boolean
  values: JsonMap = {}

  displayValue(value: unknown) {
    return toText(value) ?? ''
  }
}
