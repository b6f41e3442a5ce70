import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toBoolean, toMap, toText, type JsonMap } from '#app/base/json.ts'

/** How a setting is chosen: a number of days, one of a few texts, a date, or on and off. */
export const SettingType = { days: 'date_day', choice: 'radio', date: 'date_calendar', turn: 'turn' } as const
export type SettingType = EnumOf<typeof SettingType>

/** The settings form of a record type: what calendars keep under its form name. */
export class AppsForm {
  static readonly typeName = 'AppsForm'
  type?: SettingType
  enabled = true
  /** What the type needs to know, such as the least and the most days. */
  values: JsonMap = {}

  static fromJson(json: JsonMap): AppsForm {
    const type = toEnum(json.type, SettingType)
    return Object.assign(new AppsForm(), { type, enabled: toBoolean(json.enabled) ?? true, values: toMap(json.values) ?? {} })
  }

  displayValue(value: unknown) {
    const text = toText(value) ?? ''
    return text && this.type === SettingType.days ? `${text}天` : text
  }
}
