/*
 * Runs a `SteadySocket` against a fake transport and a clock moved by hand, so that minutes of
 * pauses and silence pass without real waiting. `beforeEach` builds both anew; its fake opens or
 * closes in a microtask, as `isServerUp` says, and notes the second of each attempt, the frames
 * sent and the latest callbacks, through which a test speaks as the server.
 */
import { beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { setSocketTransport, type SocketEars } from './socket-transport.ts'
import { SteadySocket } from './steady-socket.ts'

const handshake = { sessionId: 's', deviceId: 'd', appVersion: '1', webSocketType: 'business' }

let clock: ManualClock
let isServerUp: boolean
let attempts: number[]
let sent: unknown[]
let ears: SocketEars
let link: SteadySocket

beforeEach(() => {
  setClock((clock = new ManualClock('2024-03-05T08:00')))
  const start = clock.now()
  isServerUp = true
  attempts = []
  sent = []
  setSocketTransport((_address, _handshake, heard) => {
    ears = heard
    attempts.push((clock.now() - start) / 1000)
    queueMicrotask(isServerUp ? heard.onOpen : heard.onClose)
    return { send: (data) => void sent.push(data), close: () => queueMicrotask(heard.onClose) }
  })
  link = new SteadySocket(() => ['ws://server', handshake], { onStatus() {}, onText() {} })
})

test('a server that is away is tried ever more rarely, but never given up', async () => {
  isServerUp = false
  await Promise.all([link.connect(), link.connect()])
  await clock.advance(190_000)
  // The pauses are 1, 2, 4, 8, 16 and 32 seconds, then 60 each: 63 + 60 = 123, and 183. The two
  // simultaneous connects share the attempt at 0.
  expect(attempts).toEqual([0, 1, 3, 7, 15, 31, 63, 123, 183])
  isServerUp = true
  await clock.advance(60_000)
  expect(link.isConnected).toBe(true)
})

test('a link lives as long as the server speaks', async () => {
  await link.connect()
  for (let minute = 0; minute < 3; minute++) {
    await clock.advance(25_000)
    ears.onMessage('pong')
  }
  expect([attempts, sent]).toEqual([[0], ['ping', 'ping', 'ping']])
  await clock.advance(37_000)
  // The last pong came at 75 seconds, so the silence ends the link at 110, and a first pause of 1
  // second leads to 111.
  expect(attempts).toEqual([0, 111])
})

test('after a long sleep, during which no timer ran, a dead link is replaced at once', async () => {
  await link.connect()
  const now = clock.now
  // Time jumps without any timer firing, so `connect` has to notice the dead link by the measured
  // silence.
  clock.now = () => now() + 3_600_000
  await link.connect()
  expect(attempts).toHaveLength(2)
  expect(link.isConnected).toBe(true)
})

test('a server that never answers the handshake counts as away', async () => {
  // No callback is ever called here, so only the limit of 10 seconds can end the attempt.
  setSocketTransport(() => ({ send() {}, close() {} }))
  const attempt = link.connect()
  await clock.advance(10_000)
  await attempt
  expect(link.status).toBe('disconnected')
})
