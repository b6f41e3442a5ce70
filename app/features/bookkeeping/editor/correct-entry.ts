/*
 * Applies a partial set of form values to one bookkeeping record. `correctEntry` handles each
 * plain field by itself and passes the two category names on to `nameEntry`, which puts them at
 * the head of the record's lists and then rebuilds the keywords and the title from those lists.
 */
import type { WallTime } from '#app/base/time.ts'
import { readTyped } from '#app/base/typed-numbers.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

export interface EntryValues {
  isExpense: boolean
  /** As it is typed. */
  amount: string
  category: string
  subCategory: string
  icon: string
  date: WallTime
  remark: string
}

/** Writes only what was changed: the rest may have been corrected by somebody else. */
export function correctEntry(entry: DbMenstruation, { isExpense, amount, icon, date, remark, ...names }: Partial<EntryValues>) {
  if (isExpense !== undefined)
    entry.formName = isExpense ? DbAppsFormName.accountingExpense : DbAppsFormName.accountingIncome
  // Text that gives no number counts as 0, so an emptied amount is written and not skipped.
  if (amount !== undefined) entry.reservedNumberFields3 = readTyped(amount) ?? 0
  if (date) entry.date = date
  if (icon !== undefined) entry.setIconString(icon)
  if (remark !== undefined) entry.setAttr(DbMenstruationAttributes.remark, remark)
  if (Object.keys(names).length) nameEntry(entry, names)
}

function nameEntry(entry: DbMenstruation, { category, subCategory }: Pick<Partial<EntryValues>, 'category' | 'subCategory'>) {
  if (category !== undefined) entry.setThemes(withFirst(entry.theme, category))
  if (subCategory !== undefined) entry.classOf = withFirst(entry.classOf, subCategory)
  // Comes after both lists are set, since keywords and title read them back. 餐饮 and 午餐 give "餐饮 -
  // 午餐"; if one is missing, the dash goes too.
  entry.addKeywords([...entry.theme, ...entry.classOf])
  entry.reservedStringFields = [entry.theme[0], entry.classOf[0]].filter(Boolean).join(' - ')
}

/**
 * Replaces the first name without doubling it: [a, b, c] with b gives [b, c], with d gives [d, b,
 * c], and with an empty name [b, c].
 */
const withFirst = ([, ...others]: readonly string[], name: string) =>
  name ? [name, ...others.filter((other) => other !== name)] : others
