import { hash } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import type { Version } from '../sync/versions.ts'
import type { Told } from './reading/told.ts'
import type { Card, SharedQuantity } from './reading/findings.ts'
import type { RecordFindings } from './record-findings.ts'
import { attributesOf, hashTagsOf, textOf } from './record-text.ts'

/** The columns of a sent record that hold what was found in it. */
export function foundFields(sent: Version, findings: RecordFindings, entries: Record<string, number[]>) {
  const { sharedQuantity, keywords, topics, filing, isWhole, told } = findings
  const filed = { ...sent, ...filing.columns }
  const [tags, words] = [replaceWords(filed, 'keywords', keywords, isWhole), replaceWords(filed, 'index_words', topics, isWhole)]
  const found = { ...tags.found, ...words.found, ...filing.found, ...(told && { told }) }
  const values = [...sharedQuantity, ...othersIn(sent, findings)]
  const attributes = { ...entries, sharedQuantity: values, found, ...filing.attributes }
  return { ...filing.columns, ...tags.column, ...words.column, ...withAttributes(sent, attributes) }
}

/**
 * Words that were found before go; those that somebody else put there stay, and those that somebody took off stay away.
 * The record itself remembers what was found, in its attribute `found`. Of a text that isn't read to its end none go.
 */
function replaceWords(sent: Version, name: 'keywords' | 'index_words', read: string[], isWhole: boolean) {
  const earlier = new Set(listIn(Object(attributesOf(sent).found)[name]))
  const [known, written] = [new Set(listIn(sent[name])), new Set(hashTagsOf(sent))]
  const own = new Set([...known].filter((word) => written.has(String(word)) || !earlier.has(word)))
  const found = isWhole ? read : [...new Set([...read, ...earlier])]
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

/** Documents; all else comes from the words, and is read anew each time, as far as these are read. */
function othersIn(record: Version, { sharedQuantity, isWhole }: RecordFindings): SharedQuantity[] {
  const names = new Set(sharedQuantity.flatMap(({ shared_value_map }) => Object.keys(shared_value_map)))
  const keys = new Set(sharedQuantity.flatMap(({ card }) => card?.shared_value.map(({ key }) => key) ?? []))
  return foundIn(record).flatMap(({ text = '', shared_value_map, card }) => {
    const values = Object.entries(Object(shared_value_map) as SharedQuantity['shared_value_map'])
    const unread = isWhole ? [] : values.filter(([name]) => !names.has(name))
    const cards = listIn(card?.shared_value).map((card) => Object(card) as Card)
    const others = cards.filter(({ card_type = 'SharedValueList', key }) =>
      card_type === 'SharedValueList' ? !isWhole && !keys.has(key) : true)
    if (!unread.length && !others.length) return []
    return { text, shared_value_map: Object.fromEntries(unread), card: others.length ? { shared_value: others } : null }
  })
}

/** What was told of a record's words goes with it. */
export function toldOf(record: Version): Told | undefined {
  const { told } = Object(attributesOf(record).found)
  return told && { ...told, isOfOthers: told.of !== inShort(textOf(record)) }
}

export function withTold(record: Version, numbers: Told): Version {
  const told = { ...numbers, of: inShort(textOf(record)) }
  return { ...record, ...withAttributes(record, { found: { ...Object(attributesOf(record).found), told } }) }
}

const inShort = (text: string) => hash('sha256', text, 'base64url').slice(0, 12)

const listIn = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
