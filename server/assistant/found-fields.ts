import { isDeepStrictEqual } from 'node:util'
import type { Version } from '../sync/versions.ts'
import type { Card, SharedQuantity } from './reading/findings.ts'
import type { RecordFindings } from './record-findings.ts'
import { attributesOf, hashTagsOf } from './record-text.ts'

/** The columns of a sent record that hold what was found in it. */
export function foundFields(sent: Version, { sharedQuantity, keywords, topics, filing }: RecordFindings, entries: Record<string, number[]>) {
  const filed = { ...sent, ...filing.columns }
  const [tags, words] = [replaceWords(filed, 'keywords', keywords), replaceWords(filed, 'index_words', topics)]
  const found = { ...tags.found, ...words.found, ...filing.found }
  const values = [...sharedQuantity, ...documentsIn(sent)]
  const attributes = { ...entries, sharedQuantity: values, found, ...filing.attributes }
  return { ...filing.columns, ...tags.column, ...words.column, ...withAttributes(sent, attributes) }
}

/**
 * Words that were found before go; those that somebody else put there stay, and those that somebody took off stay away.
 * The record itself remembers what was found, in its attribute `found`.
 */
function replaceWords(sent: Version, name: 'keywords' | 'index_words', found: string[]) {
  const earlier = new Set(listIn(Object(attributesOf(sent).found)[name]))
  const [known, written] = [new Set(listIn(sent[name])), new Set(hashTagsOf(sent))]
  const own = new Set([...known].filter((word) => written.has(String(word)) || !earlier.has(word)))
  const others = found.filter((word) => !own.has(word))
  const standing = others.filter((word) => known.has(word) || !earlier.has(word))
  return { column: { [name]: [...own, ...standing] }, found: others.length ? { [name]: others } : {} }
}

/** An empty value leaves no trace. */
export function withAttributes(version: Version, values: Record<string, object>) {
  const attributes = attributesOf(version)
  const next = Object.entries(values).map(([key, value]) => [key, Object.keys(value).length ? value : undefined] as const)
  const changed = next.filter(([key, value]) => !isDeepStrictEqual(attributes[key], value))
  return changed.length ? { attribute: JSON.stringify({ ...attributes, ...Object.fromEntries(changed) }) } : {}
}

/** Phones may send anything: what is no value has no fields. */
export const foundIn = (record?: Version) =>
  listIn(record && attributesOf(record).sharedQuantity).map((quantity) => Object(quantity) as SharedQuantity)

/** All else comes from the words, and is read anew each time. */
function documentsIn(record: Version): SharedQuantity[] {
  return foundIn(record).flatMap(({ text = '', card }) => {
    const cards = listIn(card?.shared_value).map((card) => Object(card) as Card)
    const documents = cards.filter(({ card_type = 'SharedValueList' }) => card_type !== 'SharedValueList')
    return documents.length ? { text, shared_value_map: {}, card: { shared_value: documents } } : []
  })
}

const listIn = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
