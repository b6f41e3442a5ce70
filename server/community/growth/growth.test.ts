import { afterAll, beforeAll, expect, test } from 'vitest'
import { paths } from '#protocol/names.ts'
import { runServer } from '../../testing/running.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let server: Awaited<ReturnType<typeof runServer>>
beforeAll(async () => void (server = await runServer()))
afterAll(() => server.close())

async function person(number: string) {
  const phone = await server.phone(number)
  const socket = await phone.client.connect()
  const ask = async (request: string, data: Json = {}) => (await socket.ask(request, data)).data
  return { ...phone, socket, ask }
}

const answering = ({ id }: Json, calendar: Json, uuid: number) => ({
  uuid,
  updated_at: '2024-03-05 08:00:00.000000',
  is_delete: false,
  calendar_id: 0,
  calendar_uuid: calendar.uuid,
  form_name: 'voice_record',
  content: '{"voice_record":{"say":"散步半小时"}}',
  attribute: JSON.stringify({ todayTaskId: id }),
})

const pageOf = (last_id: number, is_income = 0) => ({ user_id: 0, calendar_id: 0, calendar_uuid: 0, last_id, limit: 50, is_income })

test('a record finishes its author\'s task once, and coins, level and ledger follow', async () => {
  const [mother, stranger] = [await person('13900000011'), await person('13900000012')]
  const { operations } = await mother.ask('ReqMyOperationsList')
  const [done, open] = operations as [Json, Json]
  await stranger.client.upload({ DbMenstruation: [answering(open, stranger.calendar, 11)] })
  for (const uuid of [12, 13]) await mother.client.upload({ DbMenstruation: [answering(done, mother.calendar, uuid)] })

  const { data: pushed } = await mother.socket.next(({ response }) => response === 'ResponseUserCard')
  const after = await mother.ask('ReqMyOperationsList')
  expect(after.operations).toEqual([{ ...done, status: 'finished', finish_time: expect.any(String) }, ...operations.slice(1)])
  expect(after.membership_card).toMatchObject({ current_points: done.exp_value, quenlet_coins: 5 })
  expect(pushed).toEqual({ membership_card: after.membership_card, user: expect.objectContaining({ user_id: mother.userId }) })
  const rewards = mother.socket.heard.filter(({ response }) => response === 'RespShowRewardWindow')
  expect(rewards).toMatchObject([{ data: { type: 'operation' } }])

  const { records } = await mother.ask('ReqQuenletRecordsList', pageOf(0, 1))
  expect(records).toMatchObject([{ amount: 5, is_income: true }])
  expect(await mother.ask('ReqQuenletRecordsList', pageOf(0, 2))).toEqual({ records: [] })
  expect(await mother.ask('ReqQuenletRecordsList', pageOf(records[0].id))).toEqual({ records: [] })
})

test('everybody sees what somebody puts on, but not what he has saved', async () => {
  const [mother, stranger] = [await person('13900000013'), await person('13900000014')]
  const { category } = await mother.ask('ReqDressUp')
  const items = category.flatMap(({ id, attribute_key, items }: Json) => items.map((item: Json) => ({ ...item, category: id, attribute_key })))
  const pictures = await Promise.all(items.map(({ image_url }: Json) => fetch(image_url)))
  expect(pictures.filter(({ url, ok }) => !ok && !url.includes('/assets/'))).toEqual([])

  const putOn = async ({ id, category }: Json, custom_value = '') =>
    mother.socket.send('ReqApplyDressUp', { dress_up_category: category, dress_up_id: id, custom_value })
  const frame = items.find(({ id }: Json) => id === 'frame_hearts')
  await putOn(frame)
  await putOn(items.find(({ id }: Json) => id === 'home_own'), 'javascript:alert(1)')
  const refusal = await mother.socket.next(({ response }) => response === 'WebSocketErrorResponse')
  expect(refusal.data.error).toBe('图片地址错误')
  const [seen] = (await stranger.client.call(paths.users, { userids: String(mother.userId) })) as Json[]
  expect(JSON.parse(seen!.attribute)).toEqual({ avatar_frame: frame.image_url })
  expect(seen!.membership_card).toMatchObject({ name: '叶事不懂', level: 1 })
  expect(seen!.membership_card).not.toHaveProperty('quenlet_coins')
})
