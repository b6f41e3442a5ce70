import { isJsonMap, toReal, toText, writeJson } from '#app/base/json.ts'
import { SharedValueType, type SharedValueModel } from './shared-value-model.ts'
import { parseDurationString } from './time-detail.ts'

/** What a value tells beside its amount. */
export type AmountKey = [name: string, type: SharedValueType, unit: string, texts: string[]]

/** A value in the form in which the database adds it up: a duration in milliseconds, nothing where no number can be read. */
export function toAmount(name: string, { valType, unit, val }: SharedValueModel) {
  const duration = typeof val === 'string' ? parseDurationString(val) : undefined
  if (duration !== undefined) return writeAmount([name, SharedValueType.qnDuration, '', []], duration)
  const number = valType === SharedValueType.qnDuration ? undefined : toReal(val)
  return writeAmount([name, valType, unit, textsOf(val)], number)
}

export function readAmount(text: string) {
  const [name, type, unit, texts, amount] = JSON.parse(text) as [...AmountKey, number | null]
  return { name, type, unit, texts, amount: amount ?? undefined }
}

const writeAmount = (key: AmountKey, amount: number | undefined) => writeJson([...key, amount ?? null])

/** Numbers have none. */
const textsOf = (val: unknown) =>
  (Array.isArray(val) ? val : typeof val === 'string' ? [val] : []).flatMap((item) => {
    const text = toText(isJsonMap(item) ? item.text : item)
    return text?.trim() || []
  })
