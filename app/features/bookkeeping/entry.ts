/*
 * Reads out of a record what bookkeeping shows: whether it is an expense, its remark, and the text
 * that explains it.
 */
import { toText } from '#app/base/json.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { AccountingContextModel } from '#app/data/menstruation/values/accounting-context-model.ts'

export const isExpense = ({ formName }: DbMenstruation) => formName === DbAppsFormName.accountingExpense

/**
 * A missing remark becomes an empty string, which lets `explanationOf` fall through to the
 * recorded words.
 */
export const remarkOf = (entry: DbMenstruation) => entry.getAttr(DbMenstruationAttributes.remark, toText) ?? ''

/** What the user remarks, else the words that it was read from. */
export const explanationOf = (entry: DbMenstruation) =>
  remarkOf(entry) || entry.findContext(AccountingContextModel)?.dbContext?.text
