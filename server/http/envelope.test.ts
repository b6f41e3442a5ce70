/*
 * Runs a real server with raw connections. Each answer takes a little over half of what may lie
 * unread, so a second one for the same reader passes the limit and costs him the older.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { unreadAnswers } from '../limits.ts'
import { send, success } from './envelope.ts'

test('whoever asks again and again and never reads loses his first answer, nobody else does', async () => {
  const envelope = success({ text: 'x'.repeat(unreadAnswers / 2) })
  const server = createServer((req, res) => send(res, req.url!, { envelope }))
  await once(server.listen(0, 'localhost'), 'listening')
  const ask = async (user: string) => {
    const line = connect((server.address() as AddressInfo).port, 'localhost')
    line.write(`GET /${user} HTTP/1.1\r\nHost: x\r\nConnection: close\r\n\r\n`)
    // Waits only until something has arrived and reads none of it, so the rest stays with the
    // server.
    await once(line, 'readable')
    return line
  }
  const lines = [await ask('one'), await ask('other'), await ask('one')]
  // A destroyed connection may fail or just end early; either way its text is too short.
  const answers = await Promise.all(lines.map((line) => text(line).catch(() => '')))
  expect(answers.map(({ length }) => length > unreadAnswers / 2)).toEqual([false, true, true])
  server.close()
})
