import { toInteger, toMap, toModels, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { getTimeOfDay, toHHMM, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, now } from '#app/base/time.ts'
import { readTyped } from '#app/base/typed-numbers.ts'
import { observe } from '#app/store/row.ts'
import { fieldKinds, toTimes } from './field-kinds.ts'

export interface FormOption {
  /** What is stored. */
  value: string
  name: string
  /** Its place in the icon font. */
  icon?: number
}

/** The range of a number's ruler. */
export interface WheelSliverItem {
  min?: number
  max?: number
  stop?: number
}

/** What a field of a list gives to an entry's line; "sub_stat" is the state beside it. */
export type FormCategory = 'title' | 'sub_title' | 'sub_stat'

/** What a control edits as text. */
export const newTextController = () => observe({ text: '' })

const toMinutes = ({ hour, minute }: TimeOfDay) => hour * 60 + minute

/** One field of an entry form, or the whole of it: what the catalogue says, and what the user has entered. */
export class PromptsForm {
  id?: number
  /** The key of the field's value in the record. */
  fromIdentify = ''
  promptId?: number
  formTitle = ''
  formHint = ''
  /** The unit after a number. */
  formSuffix = ''
  /** The kind of field. */
  formTextType = ''
  formCategory?: FormCategory
  /** Every "{value}" in it stands for the value. */
  formDisplayFormat = ''
  formDefaultValue = ''
  formSort?: number
  isRequired = 0
  formOptions: FormOption[] = []
  /** The fields of a list. */
  formList: PromptsForm[] = []
  wheelSliver?: WheelSliverItem

  selectedValue = ''
  mutiRadioSelected: string[] = []
  /** What a list was last filled with. */
  listValue: JsonMap = {}
  startTime = getTimeOfDay(now())
  endTime = getTimeOfDay(add(now(), { minutes: 30 }))
  isTimeUnset = true
  readonly textEditingController = newTextController()
  readonly areaEditingController = newTextController()
  readonly dateEditingController = newTextController()

  constructor(json: JsonMap = {}) {
    this.id = toInteger(json.id)
    this.fromIdentify = toText(json.from_identify) ?? ''
    this.promptId = toInteger(json.prompt_id)
    this.formTitle = toText(json.form_title) ?? ''
    this.formHint = toText(json.form_hint) ?? ''
    this.formSuffix = toText(json.form_suffix) ?? ''
    this.formTextType = toText(json.form_text_type) ?? ''
    this.formCategory = toText(json.form_category) as FormCategory | undefined
    this.formDisplayFormat = toText(json.form_display_format) ?? ''
    this.formDefaultValue = toText(json.form_default_value) ?? ''
    this.formSort = toInteger(json.form_sort)
    this.isRequired = toInteger(json.is_required) ?? 0
    this.formOptions = toModels(json.form_options, readOption)
    this.wheelSliver = readWheel(toMap(json.wheel_sliver))
    this.selectedValue = this.firstChoice
    return observe(this)
  }

  /** What is stored. */
  getValue(): unknown {
    if (this.formTextType === 'list') return this.mapFields((field) => field.getValue())
    const kind = fieldKinds[this.formTextType]
    return kind ? (kind.value ?? kind.entered)(this) : this.formDefaultValue
  }

  /** Takes over a stored value; nothing changes nothing. */
  setValue(value: unknown) {
    if (value === undefined || value === null) return
    if (this.formTextType === 'list') this.setSaveListValue(toMap(value) ?? {})
    else fieldKinds[this.formTextType]?.set(this, value)
  }

  /** What the user has entered so far, finished or not: `setValue` brings it back. */
  getEntered(): unknown {
    if (this.formTextType === 'list') return this.mapFields((field) => field.getEntered())
    return fieldKinds[this.formTextType]?.entered(this)
  }

  setSaveListValue(values: JsonMap) {
    this.listValue = { ...values }
    for (const field of this.formList) field.setValue(values[field.fromIdentify])
  }

  /** Anything but two times changes nothing. */
  setStartAndEndTimeValue(text: string) {
    const times = toTimes(text)
    if (!times) return
    ;[this.startTime, this.endTime] = times
    this.isTimeUnset = false
  }

  /** Makes it ready for a new entry. */
  clearInputData() {
    for (const text of [this.textEditingController, this.areaEditingController, this.dateEditingController]) text.text = ''
    this.selectedValue = this.firstChoice
    this.mutiRadioSelected = []
    this.listValue = {}
    this.startTime = getTimeOfDay(now())
    this.endTime = getTimeOfDay(add(now(), { minutes: 30 }))
    this.isTimeUnset = true
    for (const field of this.formList) field.clearInputData()
  }

  toggleMutiRadioSelected(value: string) {
    const others = this.mutiRadioSelected.filter((selected) => selected !== value)
    this.mutiRadioSelected = others.length < this.mutiRadioSelected.length ? others : [...others, value]
  }

  /** Whether a required field says something. */
  isVerify(): boolean {
    return this.isRequired !== 1 || !this.isEmpty()
  }

  verifyStartAndEndTime() {
    return this.isTimeUnset || toMinutes(this.startTime) < toMinutes(this.endTime)
  }

  /** Whether the field can be stored; otherwise the user is told why not. */
  verifyInput(tell: (fault: string) => void): boolean {
    if (this.formTextType === 'list') return this.saveListValue(tell)
    const fault = this.findFault()
    if (fault) tell(fault)
    return !fault
  }

  /** The same for the fields of a list, up to the first that can't be. */
  saveListValue(tell: (fault: string) => void): boolean {
    return this.formList.every((field) => field.verifyInput(tell))
  }

  getSearchWord(): string[] {
    return [...new Set(this.formList.flatMap((field) => field.getSearchWord()))]
  }

  /** A stored value as entries show it. */
  getDisplayFormatValue(value: unknown): string {
    if (this.formTextType === 'time_start_and_end') return getStartAndEndTimeDisplayValue(toText(value) ?? '')
    const text = Array.isArray(value) ? value.join('、') : (toText(value) ?? '')
    return this.formDisplayFormat ? this.formDisplayFormat.replaceAll('{value}', () => text) : text
  }

  /** What an entry of this list shows in the role, such as "120毫升". */
  getListDisplayFormatForKey(category: FormCategory, entry: JsonMap = this.listValue): string {
    const field = this.formList.find((field) => field.formCategory === category)
    return field?.getDisplayFormatValue(toMap(entry.data)?.[field.fromIdentify] ?? '') ?? ''
  }

  protected isEmpty() {
    return this.getValue() === ''
  }

  protected findFault(): string | undefined {
    if (!this.verifyStartAndEndTime()) return '开始时间不能大于结束时间'
    const isMissing = this.formTextType === 'number_input' && readTyped(this.textEditingController.text) === undefined
    return isMissing || !this.isVerify() ? `${this.formTitle}不能为空!` : undefined
  }

  private mapFields(read: (field: PromptsForm) => unknown) {
    return Object.fromEntries(this.formList.map((field) => [field.fromIdentify, read(field)]))
  }

  /** Of a choice that must be made, one is made from the start. */
  private get firstChoice() {
    const isChosen = this.formTextType === 'radio' && this.isRequired === 1
    return this.formDefaultValue || (isChosen && this.formOptions[0]?.value) || ''
  }
}

function readOption({ value, name, icon }: JsonMap): FormOption {
  const text = toText(value) ?? ''
  return { value: text, name: toText(name) ?? text, icon: toInteger(icon) }
}

const readWheel = (json?: JsonMap): WheelSliverItem | undefined =>
  json && { min: toReal(json.min), max: toReal(json.max), stop: toReal(json.stop) }

/** "08:00 - 09:30 (1 小时 30 分钟)" */
function getStartAndEndTimeDisplayValue(range: string) {
  const times = toTimes(range)
  if (!times) return ''
  const [start, end] = times
  return `${toHHMM(start)} - ${toHHMM(end)} (${durationToString(toMinutes(end) - toMinutes(start))})`
}

const durationToString = (minutes: number) =>
  minutes < 60 ? `${minutes} 分钟` : `${Math.trunc(minutes / 60)} 小时 ${minutes % 60} 分钟`
