import type { MaterialIcon } from 'material-icons'
import type { ColorName } from './colors.ts'
import type { Field } from './form.ts'

/** How the app uses a type; the numbers travel. */
export const Kind = {
  record: 0,
  /** A tab of the page on which a day's records are entered. */
  tab: 1,
  /** A large category, for browsing. */
  group: 2,
  /** Its form shows the types below it as tabs. */
  tabBar: 12,
} as const

export interface RecordType {
  /** Never changes: calendars remember their chosen types by it. */
  id: number
  name: string
  /** Never changes: every record carries it. */
  formName: string
  /** The second line, for those who don't know the type yet. */
  title?: string
  icon: MaterialIcon | `assets/${string}`
  color: ColorName
  kind?: (typeof Kind)[keyof typeof Kind]
  children?: number[]
  /** One of the app's unit names, or the text to show. */
  unit?: string
  form?: Field
  /** Shows the type among the tools of the records page. */
  tool?: Tool
  setting?: Setting
}

export interface Tool {
  title: string
  /** The page it opens; some types have one by themselves. */
  route?: string
  /** Whether new users are offered it. */
  isSuggested?: boolean
}

/** What a calendar remembers under the type's form name. */
export interface Setting {
  type: 'turn' | 'date_day'
  values?: { min: number; max: number; default: number }
}
