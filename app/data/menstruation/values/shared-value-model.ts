import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { isJsonMap, toInteger, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { toTwoDecimals } from '#app/base/numbers.ts'
import { registerType } from '#app/base/types.ts'
import { plainText } from '../plain-text.ts'
import { parseDurationString, viewDisplayString } from './time-detail.ts'

export const SharedValueType = {
  none: 'none',
  num: 'num',
  duration: 'duration',
  datetime: 'datetime',
  jionlpTime: 'jionlp_time',
  text: 'text',
  array: 'array',
  map: 'map',
  qnDuration: 'qn_duration',
  cardList: 'card_list',
  origin: 'origin',
} as const
export type SharedValueType = EnumOf<typeof SharedValueType>

/** One value that the assistant found in a record, such as a weight or a time spent. */
export class SharedValueModel {
  static readonly typeName = 'SharedValueModel'
  unit = ''
  valType: SharedValueType = SharedValueType.none
  /** JSON; a statistic may put the milliseconds of a duration here. */
  val: unknown = ''
  name = ''
  icon = ''
  index = 0
  /** How many values a statistic has folded into this one. */
  count = 0

  static of(values: Partial<SharedValueModel>) {
    return Object.assign(new SharedValueModel(), values)
  }

  static fromJson(json: JsonMap) {
    return SharedValueModel.of({
      unit: toText(json.unit) ?? '',
      valType: toEnum(json.val_type, SharedValueType) ?? SharedValueType.none,
      val: json.val ?? '',
      name: toText(json.name) ?? '',
      icon: toText(json.icon) ?? '',
      index: toInteger(json.index ?? json.Index) ?? 0,
    })
  }

  toJson(): JsonMap {
    const { unit, valType, val, name, icon, index } = this
    return { unit, val_type: valType, val, name, icon, index }
  }

  /** The value to show; that of a duration holds its units. */
  getValue(): string | undefined {
    if (this.valType === SharedValueType.qnDuration) return this.getDuration() && (this.getDuration()!.join('') || '0')
    const value = Array.isArray(this.val) && isJsonMap(this.val[0]) ? this.val[0] : this.val
    if (isJsonMap(value) && 'text' in value) return toText(value.text)
    if (typeof this.val === 'number') return toTwoDecimals(this.val)
    return plainText(this.val)
  }

  getValueDouble(): number | undefined {
    return toReal(this.val)
  }

  getUnit(): string | undefined {
    if (this.valType === SharedValueType.qnDuration) return this.getDuration() && ''
    return this.unit
  }

  /** ["1", "小时", "30", "分钟"] */
  getDuration(): string[] | undefined {
    if (this.valType !== SharedValueType.qnDuration) return undefined
    const duration = typeof this.val === 'string' ? parseDurationString(this.val) : toReal(this.val)
    return duration === undefined ? undefined : viewDisplayString(duration)
  }
}
registerType(SharedValueModel)
