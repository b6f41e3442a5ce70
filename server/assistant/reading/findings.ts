import type { Told } from './told.ts'

/** `2024-03-05` */
export type Day = string

/** What somebody's words say in numbers. */
export interface Findings {
  /** In which the clauses of the sums stand, also behind what is read. */
  words: string
  /** False for a very long text. */
  isWhole: boolean
  /** In the order in which they stand in the text. */
  sums: Sum[]
  /** What of all that was told of the words they bear out. */
  told?: Told
  /** As the phones read it from a record's attribute of the same name; empty if there is nothing. */
  sharedQuantity: SharedQuantity[]
  /** What the numbers and durations are called; after a run of 5 km not only 跑步距离, but 跑步, too. */
  keywords: string[]
  /** What was measured or done, each by one name. */
  doings: string[]
}

/** Money that was spent or received. */
export interface Sum {
  form: 'accounting_expense' | 'accounting_income'
  /** Yuan, above 0. */
  amount: number
  category: string
  /** The category's. */
  emoji: string
  /** What it was, such as 奶茶; empty if the words don't say. */
  subCategory: string
  day: Day
  /** The words that hold the sum, as they stand in the text. */
  clause: string
}

export interface SharedQuantity {
  text: string
  shared_value_map: Record<string, SharedValue>
  card: { shared_value: Card[] } | null
}

export type SharedValue = { name: string; unit: string } & (
  | { val_type: 'num'; val: number }
  /** `0y0m0d0h40min0s` */
  | { val_type: 'qn_duration'; val: string }
  | { val_type: 'text'; val: string }
  | { val_type: 'array'; val: string[] }
)

export interface Card {
  key: string
  card_type: 'SharedValueList'
  item_type: 'breakfast' | 'lunch' | 'dinner' | 'drink' | 'exercise'
  item_list: { name: string; [field: string]: unknown }[]
}
