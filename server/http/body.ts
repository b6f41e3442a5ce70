/*
 * Collects a request's body in memory up to a limit, has the platform's own parser make a form of
 * it, and works out the address by which a phone knows the server. Forms pass through the same
 * reader, so the default limit holds for them too.
 */
import type { IncomingMessage } from 'node:http'
import type { Texts } from '../server.ts'

const largestBody = 48 * 1024 * 1024

export async function readBody(req: IncomingMessage, largest = largestBody) {
  const parts: Buffer[] = []
  let length = 0
  for await (const part of req as AsyncIterable<Buffer>) {
    length += part.length
    // Checked before the part is kept. Throwing leaves the loop, which also destroys the request
    // stream.
    if (length > largest) throw new Error(`body over ${largest} bytes`)
    parts.push(part)
  }
  return Buffer.concat(parts)
}

export interface Form {
  fields: Texts
  file?: Uint8Array
}

/** Phones say "content-encoding: gzip", which isn't true of the form itself. */
export async function readForm(req: IncomingMessage): Promise<Form> {
  const headers = { 'content-type': req.headers['content-type'] ?? '' }
  const form = await new Response(await readBody(req), { headers }).formData()
  const fields = Object.fromEntries(
    [...form].filter((field): field is [string, string] => typeof field[1] === 'string'),
  )
  // A text field of this name gives a string, not a File, and then the form has no file.
  const file = form.get('file')
  return { fields, ...(file instanceof File && { file: await file.bytes() }) }
}

/** Where the phone reaches this server; behind a proxy the proxy knows. */
export function originOf({ headers }: IncomingMessage) {
  const { 'x-forwarded-proto': protocol = 'http', 'x-forwarded-host': host = headers.host } = headers
  return `${protocol}://${host}`
}
