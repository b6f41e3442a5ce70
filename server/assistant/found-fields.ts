import { isDeepStrictEqual } from 'node:util'
import type { Version } from '../sync/versions.ts'
import type { SharedQuantity } from './reading/findings.ts'
import type { RecordFindings } from './record-findings.ts'
import { attributesOf, hashTagsOf } from './record-text.ts'

type Lists = Record<'keywords' | 'index_words', string[]>

/**
 * The columns of a sent record that change with what was found in it. Words that were found before go; those that
 * somebody else put there stay. The record itself remembers which is which, in its attribute `found`.
 */
export function foundFields(sent: Version, { sharedQuantity, keywords, topics }: RecordFindings, entries: Record<string, number[]>) {
  const attributes = attributesOf(sent)
  if (!attributes) return {}
  const earlier = Object(attributes.found) as Partial<Lists>
  const written = hashTagsOf(sent)
  const lists: Lists = { keywords, index_words: topics }
  const found: Partial<Lists> = {}
  const columns: Partial<Lists> = {}
  for (const name of ['keywords', 'index_words'] as const) {
    const known = listIn(sent[name]) as string[]
    const own = known.filter((word) => written.includes(word) || !earlier[name]?.includes(word))
    const added = lists[name].filter((word) => !own.includes(word))
    if (added.length) found[name] = added
    if (!isDeepStrictEqual([...own, ...added], known)) columns[name] = [...own, ...added]
  }
  const values = [...sharedQuantity, ...documentsIn(sent)]
  return { ...columns, ...withAttributes(sent, { ...entries, sharedQuantity: values, found }) }
}

/** An empty value leaves no trace. */
export function withAttributes(version: Version, values: Record<string, object>) {
  const attributes = attributesOf(version)
  const isEmpty = (value: unknown) => !Object.keys(Object(value)).length
  const changed = Object.entries(values).filter(([key, value]) =>
    isEmpty(value) ? attributes && key in attributes : !isDeepStrictEqual(attributes?.[key], value),
  )
  if (!attributes || !changed.length) return {}
  const next = Object.fromEntries(changed.map(([key, value]) => [key, isEmpty(value) ? undefined : value]))
  return { attribute: JSON.stringify({ ...attributes, ...next }) }
}

export const foundIn = (record?: Version) =>
  listIn(record && attributesOf(record)?.sharedQuantity) as SharedQuantity[]

/** All else comes from the words, and is read anew each time. */
function documentsIn(record: Version): SharedQuantity[] {
  return foundIn(record).flatMap(({ text = '', card }) => {
    const documents = (card?.shared_value ?? []).filter(({ card_type }) => card_type !== 'SharedValueList')
    return documents.length ? { text, shared_value_map: {}, card: { shared_value: documents } } : []
  })
}

const listIn = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
