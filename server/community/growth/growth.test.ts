/*
 * Tests the daily tasks with their rewards, and dressing up, each in a fresh Town so that coins
 * and clothes don't carry over. Records are uploaded as a phone would, and the results are read
 * from answers and pushes alike. What one person does is also checked from the side of a second
 * one.
 */
import { existsSync } from 'node:fs'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { paths } from '#protocol/names.ts'
import { pictureAt } from '../../catalogue/pictures.ts'
import { Town } from '../../testing/town.ts'
import { decorationAt } from './decorations.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let town: Town
beforeEach(() => void (town = new Town()))
afterEach(() => town.core.close())

/**
 * Builds a voice record that answers a task. The link is todayTaskId inside attribute, which is
 * JSON within a text. The uuid tells records apart, so two of them can name the same task.
 */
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

/**
 * A last_id of 0 asks for the newest page. An is_income of 1 asks for what was earned; the default
 * asks without that restriction.
 */
const pageOf = (last_id: number, is_income = 0) => ({ user_id: 0, calendar_id: 0, calendar_uuid: 0, last_id, limit: 50, is_income })

test('a record finishes its author\'s task once, and coins, level and ledger follow', async () => {
  const [mother, stranger] = [await town.person('13900000001'), await town.person('13900000002')]
  const { operations } = await mother.ask('ReqMyOperationsList')
  const [done, open] = operations as [Json, Json]
  // The stranger names a task of the mother in a record of his own. It must stay open, which the
  // unchanged rest of her list shows below.
  await stranger.upload('DbMenstruation', answering(open, stranger.calendar, 11))
  // Two separate records answer the same task. The reward must come once: 5 coins and one reward
  // window, not 10 and two.
  for (const uuid of [12, 13]) await mother.upload('DbMenstruation', answering(done, mother.calendar, uuid))

  const after = await mother.ask('ReqMyOperationsList')
  expect(after.operations).toEqual([{ ...done, status: 'finished', finish_time: '2024-03-05 08:00:00.000000' }, ...operations.slice(1)])
  expect(after.membership_card).toMatchObject({ current_points: done.exp_value, quenlet_coins: 5 })
  const pushed = (name: string) => mother.heard.filter(({ response }) => response === name).map(({ data }) => data)
  expect(pushed('RespShowRewardWindow')).toMatchObject([{ type: 'operation' }])
  const user = expect.objectContaining({ user_id: mother.userId, virtual_currency: 5 })
  // Exactly one card is pushed, and it equals the one asked for, so phones can take either.
  expect(pushed('ResponseUserCard')).toEqual([{ membership_card: after.membership_card, user }])

  const { records } = await mother.ask('ReqQuenletRecordsList', pageOf(0, 1))
  expect(records).toMatchObject([{ amount: 5, is_income: true }])
  // Nothing has been spent, so asking with 2 gives an empty list.
  expect(await mother.ask('ReqQuenletRecordsList', pageOf(0, 2))).toEqual({ records: [] })
  // Starting from the only record leaves nothing older, so the page is empty and not the same
  // record again.
  expect(await mother.ask('ReqQuenletRecordsList', pageOf(records[0].id))).toEqual({ records: [] })

  town.wait(1)
  const next = await mother.ask('ReqMyOperationsList')
  const idsOf = ({ operations }: Json) => operations.map(({ id }: Json) => id)
  // The set drops repeated ids, so the 8 counts the different tasks of both days together.
  expect(new Set([...idsOf(after), ...idsOf(next)])).toHaveLength(8)

  // Signing in again with the same number reaches the same account. The first thing heard there
  // already carries the card earned the day before.
  const { heard: [news] } = await town.person('13900000001')
  expect(news!.data.data.DbUser).toMatchObject([{ membership_card: after.membership_card }])
})

test('everybody sees what somebody puts on, but not what he has saved', async () => {
  const [mother, stranger] = [await town.person('13900000001'), await town.person('13900000002')]
  const { category } = await mother.ask('ReqDressUp')
  const items: Json[] = category.flatMap(({ items }: Json) => items)
  // A picture may come from the catalogue's drawings, from the decorations or from a file under
  // public. The query with the display settings is no part of the pathname and doesn't disturb the
  // search.
  const isMissing = ({ image_url }: Json) => {
    const { pathname } = new URL(image_url)
    return !(pictureAt(pathname) ?? decorationAt(pathname)) && !existsSync(`public${pathname}`)
  }
  expect(items.filter(isMissing)).toEqual([])

  const putOn = (dress_up_id: string, custom_value = '') =>
    mother.ask('ReqApplyDressUp', { dress_up_category: 'avatar_frame', dress_up_id, custom_value })
  await putOn('frame_hearts')
  // An address that isn't http or https is refused before anything is changed, so the attribute
  // read below holds the frame alone.
  expect(await putOn('home_own', 'javascript:alert(1)')).toMatchObject({ error: '图片地址错误' })
  const [seen] = (await stranger.call(paths.users, { userids: String(mother.userId) })) as Json[]
  // This frame has no worn value of its own, so the address shown in the catalogue is exactly what
  // others receive.
  expect(JSON.parse(seen!.attribute)).toEqual({ avatar_frame: items.find(({ id }) => id === 'frame_hearts')!.image_url })
  expect(seen!.membership_card).toMatchObject({ name: '叶事不懂', level: 1 })
  // The card others see has name and level but no balance, which stays with its owner.
  expect(seen!.membership_card).not.toHaveProperty('quenlet_coins')
})
