/*
 * Compares the written protobuf messages byte for byte with those of another tool, since a round
 * trip through the same library wouldn't show a wrong field number or type.
 */
import { expect, test } from 'vitest'
import * as messages from './messages.ts'

/**
 * The 123 milliseconds make the fraction count: they must arrive as 123,000,000 nanoseconds.
 */
const time = Date.parse('2024-03-05T00:09:10.123Z')
const { Command } = messages

// The texts were made by another tool from tessaly.proto.
test.each([
  [messages.writeRequest('d-1', { phone: '13800138000' }, time), '0a03642d3112140a0570686f6e65120b31333830303133383030301a0b08a6c599af0610c0a9d33a'],
  [messages.writeResponse('{"好":1}', time), '0a0b08a6c599af0610c0a9d33a12097b22e5a5bd223a317d'],
  [
    messages.writeBoostrapRequest('d-1', '1.0+2', [Command.SERVER_PUBLIC_KEY], { deviceInfo: '{}' }),
    '0a03642d311207616e64726f69641a05312e302b322201002a100a0a646576696365496e666f12027b7d',
  ],
  [
    messages.writeBoostrapResponse({ app_user_info: 'expired' }),
    '1a180a0d6170705f757365725f696e666f120765787069726564',
  ],
])('writes message %#', (bytes, text) => {
  expect(bytes.toHex()).toBe(text)
})

// 9 isn't a command known here. It must be kept as a number and not make the whole reply
// unreadable.
test('reads a reply with a command from the future', () => {
  const { command, commandParam } = messages.readBoostrapResponse(Uint8Array.fromHex('1201091a060a016112013a'))
  expect({ command, commandParam }).toEqual({ command: [9], commandParam: { a: ':' } })
})
