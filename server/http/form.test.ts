/*
 * Has the platform write multipart forms and reads them back: whole, cut short, under another
 * content type and with too many fields.
 */
import { expect, test } from 'vitest'
import { readForm } from './form.ts'

async function write(form: FormData) {
  const request = new Response(form)
  return [Buffer.from(await request.arrayBuffer()), request.headers.get('content-type')!] as const
}

test('a form is read as browsers write it, also what has come of one; only its first fields count', async () => {
  const form = new FormData()
  const fields = { session_id: '5', none: '', note: '一\r\n--二\r\n\r\n' }
  for (const [name, value] of Object.entries(fields)) form.set(name, value)
  form.set('file', new Blob(['\r\n\0\r\n']), 'a.jpg')
  const [whole, type] = await write(form)
  expect(readForm(whole, type)).toEqual({ fields, file: Buffer.from('\r\n\0\r\n') })
  // The cut falls inside the note: without its closing border it is left out, and the fields
  // before it stay.
  expect(readForm(whole.subarray(0, whole.indexOf('二')), type)).toEqual({ fields: { session_id: '5', none: '' } })
  expect(readForm(whole, 'application/x-www-form-urlencoded')).toEqual({ fields: {} })

  for (let index = 0; index < 1000; index++) form.set(`field${index}`, '')
  // The file takes one of the counted places without being among the fields.
  expect(Object.keys(readForm(...(await write(form))).fields)).toHaveLength(49)
})
