import { parentPort, workerData } from 'node:worker_threads'
import { bases, paths } from '#protocol/names.ts'
import { Client } from '#server/testing/client.ts'
import { readSmsCode } from '#server/testing/sms-code.ts'

/** A phone in a thread of its own, which asks at once for all that keeps a server busy. */
const { address, dataDir } = workerData as Record<'address' | 'dataDir', string>
const mobile = '13800000002'
const client = await Client.open(address)
const { app_user_info, default_calendar } = await client.logIn(mobile, () => readSmsCode(dataDir, mobile))
const { id: calendar_id, uuid: calendar_uuid } = default_calendar.calendar

let uuid = 1000
const records = (count: number, say: string, keywords: string[] = []) => {
  const content = JSON.stringify({ voice_record: { say, tags: keywords } })
  const row = { calendar_id, calendar_uuid, form_name: 'voice_record', updated_at: '2024-03-05 08:00:00.000000', keywords, content }
  const data = Array.from({ length: count }, () => ({ ...row, uuid: uuid++ }))
  return { data: JSON.stringify([{ table: 'DbMenstruation', data }]) }
}
/** Each of them is told of all records, and reads none: that would keep this machine busy, not the server. */
for (let socket = 0; socket < 10; socket++) (await client.connect()).webSocket.removeAllListeners('message')
const tags = Array.from({ length: 20_000 }, (_, index) => `标签${index}`)
const calls: [times: number, path: string, params: Record<string, string>][] = [
  [2, paths.sync, records(1000, '买菜花了12元，')],
  [1, paths.sync, records(20, '1,'.repeat(10_000))],
  [1, paths.sync, records(20, '买菜花了12元，'.repeat(100))],
  [1, paths.sync, records(5, '散步'.repeat(100_000))],
  [1, paths.sync, records(1, '', tags)],
  [1, paths.chatCreateSession, { chat_message: '一'.repeat(40_000) }],
  [100, paths.syncIncremental, { param: '{"DbMenstruation":0}' }],
  [500, paths.users, { userids: '1,2,3' }],
]
const all = calls.flatMap(([times, path, params]) => Array.from({ length: times }, () => client.prepare(path, params)))
const sends = await Promise.all(all)

/** What no phone sends: texts of nothing but lists or names, a form of nothing but fields, and one film a hundred times. */
const names = Array.from({ length: 2_000_000 }, (_, index) => `"${index}":1`)
const attacks = [
  await client.prepare(paths.sync, { data: `[${'[],'.repeat(10_000_000)}[]]` }),
  await client.prepare(paths.sync, { data: `[{${names.join()}}]` }),
  () => sendFields(`device_id=${client.uuid}&session_id=${client.sessionId}${'&a'.repeat(7_000_000)}`),
  ...Array.from({ length: 100 }, () => fetchFilm),
]
const film = { uuid: 5, user_id: app_user_info.user_id, unique_number: 57, calendar_id, calendar_uuid, updated_at: '2024-03-05 08:00:00.000000' }
const filmBytes = new Uint8Array(20 * 1024 * 1024)
await client.uploadFile({ ...film, file_ext: 'mp4', file_size: filmBytes.length, device_id: client.deviceId, attr: '{}' }, filmBytes)

async function fetchFilm() {
  const reply = await fetch(`${address}${bases.download}/${film.user_id}-${film.unique_number}.mp4`)
  for await (const _ of reply.body!);
}

const sendFields = (body: string) =>
  fetch(address + bases.api + paths.sync, { method: 'POST', headers: { 'Content-Type': 'application/x-www-form-urlencoded' }, body })

const leave = await client.prepare(paths.deleteAccount, { user_id: String(app_user_info.user_id) })
const deeds: Record<string, () => Promise<unknown>> = {
  attack: () => Promise.allSettled(attacks.map((attack) => attack())),
  async ask() {
    await Promise.all(sends.map((send) => send()))
    await leave()
  },
}
parentPort!.on('message', async (deed: string) => {
  await deeds[deed]!()
  parentPort!.postMessage('done')
})
parentPort!.postMessage('ready')
