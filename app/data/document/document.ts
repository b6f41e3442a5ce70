import { isJsonMap, parseJson, type JsonMap } from '#app/base/json.ts'

/** One step of a rich text: a piece of text, or something embedded, with its formats. */
export interface Operation {
  insert: string | JsonMap
  attributes?: JsonMap
}

/** The document that a text holds; an empty text holds an empty one. Fails when it holds none. */
export function readDocument(text: string | undefined): Operation[] {
  const operations = text ? parseJson(text) : []
  if (!Array.isArray(operations) || !operations.every(isOperation)) throw new TypeError('This is no rich text')
  return operations
}

/** The document in a stored value; nothing when that is something else. */
export function documentIn(value: unknown): Operation[] | undefined {
  if (value === undefined || value === null || value === '') return []
  if (typeof value !== 'string' || !value.startsWith('[')) return undefined
  try {
    return readDocument(value)
  } catch {
    return undefined
  }
}

/** Whether both are documents, of which one may have been emptied. */
export function areDocuments(one: unknown, other: unknown) {
  const documents = [one, other].map(documentIn)
  return !documents.includes(undefined) && documents.some((document) => document!.length > 0)
}

const isOperation = (value: unknown): value is Operation =>
  isJsonMap(value) &&
  (typeof value.insert === 'string' || isJsonMap(value.insert)) &&
  (value.attributes == undefined || isJsonMap(value.attributes))

/** What is written in it without any looks. */
export const plainTextOf = (operations: readonly Operation[]) =>
  operations
    .filter(({ attributes }) => !attributes || Object.keys(attributes).length === 0)
    .map(({ insert }) => (typeof insert === 'string' ? insert : ''))
    .join('')
