import { parseJson, toMap, toText } from '#app/base/json.ts'
import type { Operation } from './document.ts'

/** The addresses of all pictures, films, recordings and attachments of a document. */
export const filesIn = (document: readonly Operation[]): string[] =>
  document.flatMap(({ insert }) => (typeof insert === 'string' ? [] : Object.entries(insert).flatMap(addressIn)))

function addressIn([kind, source]: [string, unknown]) {
  const address = kind === 'nimbra_attach' ? toText(attachmentIn(source)?.network_uri) : toText(source)
  return address || []
}

/** Others may have written it. */
function attachmentIn(source: unknown) {
  try {
    return toMap(parseJson(String(source)))
  } catch {
    return undefined
  }
}
