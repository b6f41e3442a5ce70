/*
 * Checks how hearts are shown, gathered and sent, with a clock moved by hand and a socket that
 * never answers. The spy keeps only the homepage_like requests in sent, and each test starts with
 * a new clock, login user 5 and an empty list.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import type { JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { make } from '#app/kit/controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import type { ReqPost } from '../feed/post-requests.ts'
import { heartsOf } from './hearts.ts'
import { HomepageController } from './homepage-controller.ts'

const sent: JsonMap[] = []
vi.spyOn(WebSocketController.businessInstance, 'sendAsync').mockImplementation((request) => {
  const json = (request as ReqPost).toJson()
  if (json.service === 'homepage_like') sent.push(json)
  // The promise never settles, so loadVisitors stays waiting and no visitors interfere.
  return new Promise(() => {})
})

let clock: ManualClock
beforeEach(() => {
  setClock((clock = new ManualClock('2024-03-05T08:00')))
  setLoginUserId(5)
  // Emptied in place, because the spy and the tests share this one array.
  sent.length = 0
})

const userWith = (id: number, visitorCount: number) => DbUser.fromJson({ id, attribute: JSON.stringify({ visitorCount }) })
const open = (user: DbUser) => make(HomepageController, { arguments: { argv: user } })
const hearts = (channel_id: number, last_id: number) => ({ service: 'homepage_like', channel_id, last_id, uuid: expect.any(Number) })

test('hearts are seen at once and told together, three seconds after the last one', async () => {
  const user = userWith(6, 40)
  const page = open(user)
  for (let tap = 0; tap < 3; tap++) {
    page.giveHeart()
    // 2900 is just short of the pause of 3000, so each new tap comes before the timer fires.
    await clock.advance(2900)
  }
  expect([heartsOf(user), sent]).toEqual([43, []])
  await clock.advance(100)
  expect(sent).toEqual([hearts(6, 3)])
  page.close()
  // A lower count read later doesn't take the hearts back: 40 still shows as 43, while 50 stands
  // as it is.
  expect(heartsOf(userWith(6, 40))).toBe(43)
  expect(heartsOf(userWith(6, 50))).toBe(50)
})

test('who leaves early has still given his hearts to others, not to himself', () => {
  // User 5 is the one logged in, so closing his own page sends nothing; only the heart for 7 goes
  // out.
  for (const user of [userWith(7, 0), userWith(5, 0)]) {
    const page = open(user)
    page.giveHeart()
    page.close()
  }
  expect(sent).toEqual([hearts(7, 1)])
})
