import { fields } from '#protocol/names.ts'
import { fieldsOfForm, headOfField } from '../limits.ts'
import type { Texts } from '../server.ts'

export interface Form {
  fields: Texts
  file?: Uint8Array
}

const lineEnd = '\r\n'

/**
 * Takes apart what came of a form; a field whose end is still to come is left out. It looks at few places, however long
 * the form is: general readers need many seconds for one with millions of fields, and nobody else is served meanwhile.
 */
export function readForm(bytes: Buffer, type = ''): Form {
  const form: Form = { fields: {} }
  const [, boundary] = /^multipart\/form-data;.*boundary="?([^";]{1,70})/i.exec(type) ?? []
  if (!boundary) return form
  const border = `${lineEnd}--${boundary}`
  let start = bytes.indexOf(border.slice(lineEnd.length))
  for (let count = 0; start >= 0 && count < fieldsOfForm; count++) {
    const end = bytes.indexOf(border, start + 1)
    if (end >= 0) addField(form, bytes.subarray(start, end))
    start = end
  }
  return form
}

function addField(form: Form, field: Buffer) {
  const head = field.toString('latin1', 0, headOfField).split(lineEnd + lineEnd, 1)[0]!
  const [, name] = /[; ]name="([^"]*)"/i.exec(head) ?? []
  const value = field.subarray(head.length + 2 * lineEnd.length)
  if (!name) return
  if (!/[; ]filename=/i.test(head)) form.fields[name] = value.toString()
  else if (name === fields.file) form.file = value
}
