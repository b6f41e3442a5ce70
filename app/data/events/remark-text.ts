import { isJsonMap, parseJson } from '#app/base/json.ts'

/** One step of a rich text: a piece of text, or something embedded, with its looks. */
interface TextOperation {
  insert: string | Record<string, unknown>
  attributes?: Record<string, unknown>
}

/** The document that a text holds; an empty text holds an empty one. */
export function readDocument(text: string | undefined): TextOperation[] {
  const operations = text ? parseJson(text) : []
  if (!Array.isArray(operations) || !operations.every(isJsonMap)) throw new TypeError('This is no rich text')
  return operations as unknown as TextOperation[]
}

/** What is written in it without any looks. */
export const plainTextOf = (operations: readonly TextOperation[]) =>
  operations
    .filter(({ attributes }) => !attributes || Object.keys(attributes).length === 0)
    .map(({ insert }) => (typeof insert === 'string' ? insert : ''))
    .join('')
