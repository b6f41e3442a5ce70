/*
 * Importing this registers hooks that open a Core in memory before each test and close it
 * afterwards. The helpers all work on that one `core`, which `restart` replaces, so read the
 * import anew instead of keeping it in a variable. Its clock is the real one plus what `wait` has
 * added. Its last log line is kept, since a login code is read from the end of it.
 */
import { afterEach, beforeEach } from 'vitest'
import { paths } from '#protocol/names.ts'
import { type Asker, Core } from '../core.ts'
import type { Message } from '../socket/connection.ts'
import { realWorld } from '../world.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Json = Record<string, any>

/** Each test has its own, without a network. */
export let core: Core
let lastLine = ''
let passed = 0

function open(database: string) {
  // `now` reads `passed` at each call, so `wait` also moves the clock of a Core that is already
  // open.
  core = new Core({ database, world: { ...realWorld, now: () => Date.now() + passed, log: (line) => void (lastLine = line) } })
}

/** Stops it, and starts it with this file. */
export function restart(database: string) {
  // `passed` stays as it is, so time already waited still counts after the restart.
  core.close()
  open(database)
}

beforeEach(() => {
  passed = 0
  open(':memory:')
})
afterEach(() => core.close())

export const wait = (milliseconds: number) => void (passed += milliseconds)

export const ask = async (asker: Asker, path: string, params: Record<string, string> = {}) =>
  (await core.call(path, params, asker)).payload as Json

/** That was sent last. */
export const smsCode = () => lastLine.slice(-4)

export async function logIn(phone: string, uuid = phone) {
  const device = core.register(uuid, `key of ${uuid}`, '{"model":"平板"}')
  await ask({ device }, paths.sendSms, { phone })
  // The code is read only after sendSms has been awaited; any line logged in between would take
  // its place.
  const reply = await ask({ device }, paths.smsLogin, { phone, sms_code: smsCode() })
  const { session_id: sessionId, app_user_info, default_calendar } = reply
  return { device, sessionId, userId: app_user_info.user_id, calendar: default_calendar.calendar as Json }
}

/** `messages` are those after what each phone hears first. */
export function connect(asker: Asker) {
  const messages: Message[] = []
  const socket = core.connect(asker, { send: (message) => void messages.push(message), close() {} })
  // Emptied in place, because `send` goes on pushing to this same array.
  messages.length = 0
  return { socket, messages }
}

export async function askOnSocket(asker: Asker, request: string, data: Json) {
  const { socket, messages } = connect(asker)
  // Token 1 is free, as the socket is new; it tells the answer from other messages.
  await socket.request(1, { request, calendarId: 0, data })
  socket.close()
  return messages.find(({ token }) => token === 1)!.data as Json
}

export async function upload(asker: Asker, table: string, row: Json): Promise<Json> {
  const { items } = await ask(asker, paths.sync, { data: JSON.stringify([{ table, data: [row] }]) })
  return items[0].data[0]
}

export async function download(asker: Asker, table: string): Promise<Json[]> {
  const { items } = await ask(asker, paths.syncIncremental, { param: JSON.stringify({ [table]: null }) })
  return items[0]?.data ?? []
}

/**
 * The date comes last in the spread, so it wins even over an updated_at in `changes`.
 */
export const later = (row: Json, changes: Json) => ({ ...row, ...changes, updated_at: '2099-01-01 00:00:00.000000' })

export const tag = (uuid: number, name: string, calendar: Json) => ({
  uuid,
  name,
  is_delete: false,
  calendar_uuid: calendar.uuid,
  calendar_id: 0,
  user_id: 0,
  updated_at: '2024-01-01 00:00:00.000000',
})
