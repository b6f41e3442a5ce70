/*
 * Maps the type name of a form field to the way its entry is read, put back and stored. The kinds
 * hold no state: they work on the `PromptsForm` they are given. A type that isn't listed yields
 * undefined, which callers must expect.
 */
import { isJsonMap, toList, toText } from '#app/base/json.ts'
import { getTimeOfDay, toHHMM, toTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { now } from '#app/base/time.ts'
import { toPlainNumber } from '#app/base/typed-numbers.ts'
import type { PromptsForm } from './prompts-form.ts'

/** How a field keeps what is entered into it. */
interface FieldKind {
  /** Exactly as it was entered, so that `set` brings it back. */
  entered(form: PromptsForm): unknown
  set(form: PromptsForm, value: unknown): void
  /** What is stored, where that differs. */
  value?(form: PromptsForm): unknown
}

const line: FieldKind = {
  entered: (form) => form.textEditingController.text,
  // Text field and `selectedValue` are set together, so that both hold the same text.
  set: (form, value) => (form.selectedValue = form.textEditingController.text = toLine(value)),
  // An emptied field stores the form's default, while `entered` still gives the empty text.
  // `number_input` converts this result, default included.
  value: (form) => form.textEditingController.text || form.formDefaultValue,
}

/**
 * A map with hour and minute becomes its time text; other objects, lists and null become an empty
 * text, since `typeof null` is "object", too.
 */
const toLine = (value: unknown) => {
  if (isTimeOfDay(value)) return toHHMM(value)
  return typeof value === 'object' ? '' : toText(value)!
}

const isTimeOfDay = (value: unknown): value is TimeOfDay =>
  isJsonMap(value) && 'hour' in value && 'minute' in value

/**
 * The hyphen is where `toTimes` splits.
 */
const rangeText = ({ startTime, endTime }: PromptsForm) => `${toHHMM(startTime)} - ${toHHMM(endTime)}`

export const fieldKinds: Partial<Record<string, FieldKind>> = {
  text: line,
  number_input: { ...line, value: (form) => toPlainNumber(String(line.value!(form))) },
  date_time: {
    entered: (form) => form.selectedValue,
    set: line.set,
    // With nothing selected, the time of the call is stored, so a later call can give another
    // value.
    value: (form) => form.selectedValue || toHHMM(getTimeOfDay(now())),
  },
  radio: {
    entered: (form) => form.selectedValue,
    set: (form, value) => (form.selectedValue = toText(value)!),
  },
  areatext: {
    entered: (form) => form.areaEditingController.text,
    set: (form, value) => (form.selectedValue = form.areaEditingController.text = toText(value)!),
  },
  date: {
    entered: (form) => form.dateEditingController.text,
    set: (form, value) => (form.selectedValue = form.dateEditingController.text = toText(value)!),
  },
  text_tag: { entered: line.entered, set: line.set },
  muti_radio: {
    entered: (form) => form.mutiRadioSelected,
    set: (form, value) => (form.mutiRadioSelected = toList(value).filter((text) => typeof text === 'string')),
  },
  time_start_and_end: {
    entered: (form) => (form.isTimeUnset ? '' : rangeText(form)),
    set: (form, value) => form.setStartAndEndTimeValue(toText(value)!),
    // A range that fails the check is stored as empty, but `entered` still returns it, so the
    // input can be brought back.
    value: (form) => (form.isTimeUnset || !form.verifyStartAndEndTime() ? '' : rangeText(form)),
  },
}

/** Nothing, unless the text says two times. */
export function toTimes(text: string): [TimeOfDay, TimeOfDay] | undefined {
  const parts = text.split('-').map((part) => toTimeOfDay(part)!)
  return parts.length === 2 ? (parts as [TimeOfDay, TimeOfDay]) : undefined
}
