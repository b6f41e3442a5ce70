/*
 * Pins down the text, byte and subprotocol formats that client and server exchange. Well-formed
 * input must come back with the same values, apart from a token cut to its width. Malformed input
 * must give undefined rather than throw, so that a reader can simply drop it.
 */
import { expect, test } from 'vitest'
import { toUtf8 } from './bytes.ts'
import { readRequestBody, readRequestFrame, readResponseFrame, writeUnsignedFrame } from './frames.ts'
import { readHandshake, writeHandshake } from './handshake.ts'
import { readSpeechFrame, SpeechType, writeSpeechFrame } from './speech.ts'

// A missing token reads as 0, which marks a push, but a token of the wrong type is refused. An
// empty `sign` is valid and a missing one is not. "null" and "pong" both end as an object without
// fields, one through `Object(null)`, the other through the failed parse.
test.each([
  ['{"sign":"","data":{"a":1},"response":"Push"}', { sign: '', data: { a: 1 }, token: 0, response: 'Push' }],
  [writeUnsignedFrame({ a: 1 }, 7, 'Reply'), { sign: '', data: { a: 1 }, token: 7, response: 'Reply' }],
  ['{"data":{"a":1},"token":1,"response":"Push"}', undefined],
  ['{"sign":"","token":"1","response":"Push"}', undefined],
  ['{"sign":"","token":1}', undefined],
  ['null', undefined],
  ['pong', undefined],
])('reads the response frame %s', (text, frame) => {
  expect(readResponseFrame(text)).toEqual(frame)
})

// The frame's `request` stands outside the signed data, so the body repeats it and the two must
// agree.
test('a request body under the name of another is refused', () => {
  const frame = readRequestFrame('{"sign":"s","data":"d","token":3,"request":"ReqCalendar"}')!
  const body = (request: string) => toUtf8(JSON.stringify({ request, calendarId: 0, data: {} }))
  expect(readRequestBody(body('ReqCalendar'), frame)).toEqual({ request: 'ReqCalendar', calendarId: 0, data: {} })
  expect(readRequestBody(body('ReqChangeModel'), frame)).toBeUndefined()
})

/**
 * 23 bytes in hex: the header of twenty and the three of "abc".
 */
const speech = '0102030400000017000000020000000500000003616263'

test('a speech frame has a header of twenty bytes', () => {
  // The token is deliberately one that doesn't fit 32 bits: 2 ** 32 + 5 is written as 5, and 5 is
  // what comes back.
  const frame = { type: SpeechType.audio, token: 2 ** 32 + 5, payload: toUtf8('abc') }
  expect(writeSpeechFrame(frame).toHex()).toBe(speech)
  expect(readSpeechFrame(Uint8Array.fromHex(speech))).toEqual({ ...frame, token: 5 })
})

// Two hex digits are one byte, so the first two cases are a byte too short and a byte too long for
// the length in the header.
test.each([
  ['cut short', speech.slice(0, -2)],
  ['with more than it says', `${speech}00`],
  ['of an unknown type', speech.replace('00000002', '00000009')],
  ['without a header', '01020304'],
])('refuses a speech frame %s', (_, hex) => {
  expect(readSpeechFrame(Uint8Array.fromHex(hex))).toBeUndefined()
})

test('the handshake fits into the name of a subprotocol', () => {
  // The values hold characters that a subprotocol name can't carry, such as "/", "=" and "é".
  const values = { sessionId: 'a+b/c=', deviceId: 'é', appVersion: '1.0+2', webSocketType: 'business' }
  const subprotocol = writeHandshake(values)
  expect(subprotocol).toMatch(/^[\w.-]+$/)
  expect(readHandshake(subprotocol)).toEqual(values)
  // Four parts are the right number, so this refusal comes from the Base64 decoding and not from
  // the count.
  expect(readHandshake('a.b.c.!')).toBeUndefined()
})
