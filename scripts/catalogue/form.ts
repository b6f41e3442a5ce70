import type { MaterialIcon } from 'material-icons'
import { codePointOf } from './icons.ts'

type FieldKind =
  | 'list'
  | 'radio'
  | 'muti_radio'
  | 'number_input'
  | 'date_time'
  | 'time_start_and_end'
  | 'sleep'
  | 'baby_puru'
  | 'text_tag'

/** A form or one field of it, as the app reads it. */
export interface Field {
  form_text_type: FieldKind
  from_identify?: string
  form_title?: string
  form_hint?: string
  form_suffix?: string
  /** "title" and "sub_title" make up an entry's line in lists, "sub_stat" the state beside it. */
  form_category?: 'title' | 'sub_title' | 'sub_stat'
  form_display_format?: string
  form_default_value?: string
  form_options?: Option[]
  form_list?: Field[]
  is_required?: 1
  wheel_sliver?: Ruler
}

interface Ruler {
  min: number
  max: number
  /** From one mark to the next. */
  stop: number
}

interface Option {
  name: string
  value: string
  icon?: number
}

export const list = (...fields: Field[]): Field => ({ form_text_type: 'list', form_list: fields })

/** What is chosen is stored as it is shown. */
const options = (names: string[]) => names.map((name) => ({ name, value: name }))

export const choice = (...names: string[]): Field => ({
  form_text_type: 'radio',
  form_options: options(names),
})

export const pictureChoice = (icons: Record<string, MaterialIcon>): Field => ({
  form_text_type: 'radio',
  form_options: Object.entries(icons).map(([name, icon]) => ({ name, value: name, icon: codePointOf(icon) })),
})

export const choices = (...names: string[]): Field => ({
  form_text_type: 'muti_radio',
  form_options: options(names),
})

/** A field of a list; the key is where records keep its value. */
export const field = (key: string, title: string, form: Field, more: Partial<Field> = {}): Field => ({
  from_identify: key,
  form_title: title,
  ...form,
  ...more,
})

/** A number that is drawn on a ruler or typed, and may then lie beyond the ruler. */
export const amount = (key: string, title: string, unit: string, [min, max, stop = 0.1]: number[]): Field =>
  field(
    key,
    title,
    { form_text_type: 'number_input' },
    {
      form_category: 'title',
      form_hint: `请输入${title}`,
      form_suffix: unit,
      form_display_format: `{value}${unit}`,
      wheel_sliver: { min: min!, max: max!, stop },
    },
  )

export const time = (title = '时间') =>
  field('time', title, { form_text_type: 'date_time' }, { form_category: 'sub_title' })

/** A start and an end, taken by a timer or by hand. */
export const duration = (title: string, more?: Partial<Field>) => field('sleep', title, { form_text_type: 'sleep' }, more)

export const required = { is_required: 1 } as const
