import { type JsonMap, toList, toMap } from '#app/base/json.ts'
import type { DbMenstruation } from './db-menstruation.ts'
import { SharedValueType } from './values/shared-value-model.ts'

/** What was found in the words of a private record. The server, which does this for all others, keeps nothing of it. */
export function keepFindings(record: DbMenstruation, quantities: unknown[], words: readonly string[] = []) {
  if (quantities.length) record.setAttr('sharedQuantity', quantities)
  else record.removeAttr('sharedQuantity')
  const { keywords: known, ...others } = toMap(record.attrMap.found) ?? {}
  const earlier = toList(known, String)
  const own = record.keywords.filter((word) => !earlier.includes(word))
  const keywords = [...new Set([...amountsOf(record), ...words])].filter((word) => !own.includes(word))
  rememberFound(record, { ...others, ...(keywords.length > 0 && { keywords }) })
  // What was found before and taken off since stays away.
  const standing = keywords.filter((word) => record.keywords.includes(word) || !earlier.includes(word))
  record.keywords = [...own, ...standing]
}

/** What was found, as opposed to what somebody has written or chosen. */
export function rememberFound(record: DbMenstruation, found: JsonMap) {
  if (Object.keys(found).length) record.setAttr('found', found)
  else record.removeAttr('found')
}

/** Nobody reads the words that now stand in the record. What was seen in its photos still holds. */
export const forgetFindings = (record: DbMenstruation) =>
  keepFindings(
    record,
    record.getAttrList('sharedQuantity', toMap).filter((quantity) => toList(toMap(quantity?.card)?.shared_value, toMap).some(isDocument)),
  )

const isDocument = (card?: JsonMap) => (card?.card_type ?? 'SharedValueList') !== 'SharedValueList'

const amounts: SharedValueType[] = [SharedValueType.num, SharedValueType.qnDuration]

const amountsOf = (record: DbMenstruation) =>
  record
    .getSharedQuantity()
    .flatMap(({ sharedValueMap }) => Object.entries(sharedValueMap))
    .flatMap(([name, { valType }]) => (amounts.includes(valType) ? name : []))
