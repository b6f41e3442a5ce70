import { parentPort, workerData } from 'node:worker_threads'
import { paths } from '#protocol/names.ts'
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
const leave = await client.prepare(paths.deleteAccount, { user_id: String(app_user_info.user_id) })
parentPort!.once('message', async () => {
  await Promise.all(sends.map((send) => send()))
  await leave()
  parentPort!.postMessage('done')
})
parentPort!.postMessage('ready')
