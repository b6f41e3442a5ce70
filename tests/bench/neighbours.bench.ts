/*
 * Measures how long one user's small uploads wait while a worker thread keeps the same server busy
 * as another user. The worker reports by message when it is ready and again when each deed is
 * done. Between those messages this side uploads one record at a time and keeps the longest wait.
 * The deeds follow each other, so their waits don't mix.
 */
import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import { Client } from '#server/testing/client.ts'
import { readSmsCode } from '#server/testing/sms-code.ts'
import { startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'

/** Somebody writes one short record after the other, while another user does his worst. */
export async function measure(): Promise<Figure[]> {
  const { port, dataDir } = await startSystem()
  const address = `http://localhost:${port}`
  const mobile = '13800000001'
  const client = await Client.open(address)
  const { default_calendar } = await client.logIn(mobile, () => readSmsCode(dataDir, mobile))
  const { id: calendar_id, uuid: calendar_uuid } = default_calendar.calendar
  const content = JSON.stringify({ voice_record: { say: '今天很好' } })
  const row = { calendar_id, calendar_uuid, form_name: 'voice_record', updated_at: '2024-03-05 08:00:00.000000', content }
  const write = async (uuid: number) => {
    const start = performance.now()
    await client.upload({ DbMenstruation: [{ ...row, uuid }] })
    return performance.now() - start
  }

  const other = new Worker(new URL('./worst-user.ts', import.meta.url), { workerData: { address, dataDir } })
  await once(other, 'message')
  let uuid = 1
  // Uploads 1 to 20 go unmeasured, so that the slower first calls don't count as the longest wait.
  while (uuid <= 20) await write(uuid++)
  const longestWhile = async (deed: string) => {
    let [isDone, longest] = [false, 0]
    // Listening starts before the deed is sent, so its answer can't be missed. The flag changes
    // while an upload is awaited, and that last upload still counts.
    other.once('message', () => (isDone = true))
    other.postMessage(deed)
    while (!isDone) longest = Math.max(longest, await write(uuid++))
    return longest
  }
  const attacked = await longestWhile('attack')
  const asked = await longestWhile('ask')
  await other.terminate()
  return [
    { name: 'longest wait of a small call while another user does his worst', unit: 'ms', value: asked, goal: 100 },
    { name: 'the same while he attacks the server', unit: 'ms', value: attacked, goal: 1000 },
  ]
}
