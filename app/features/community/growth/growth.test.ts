/*
 * Runs the controllers of the growth pages against a test server in one session that both tests
 * share: the login and the reward listeners are set up once, before the first of them. What is
 * earned comes in through a second phone of the same user, so the assertions poll until the news
 * has reached this one.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { getLoginUser } from '#app/data/user/db-user.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { runWithServer } from '#app/link/testing/run-with-server.ts'
import { DressUpHomeController } from './dress-up/dress-up-home-controller.ts'
import { QuenletRecordsController } from './ledger/quenlet-records-controller.ts'
import { LedgerTab } from './ledger/quenlet-records-messages.ts'
import { OperationsLevelsController } from './levels/operations-levels-controller.ts'
import { hearRewards } from './rewards/hear-rewards.ts'
import { showOperationsDoneRewardView } from './rewards/operations-done-queue.ts'
import { OperationsController } from './tasks/operations-controller.ts'

// hearRewards takes the mock as its listener, so no dialog opens and the calls can be counted. It
// imports forgetRewards from the same module, which is why that has to be here too.
vi.mock('./rewards/operations-done-queue.ts', () => ({ showOperationsDoneRewardView: vi.fn(), forgetRewards: vi.fn() }))

const phone = '13800000001'
let server: Awaited<ReturnType<typeof runWithServer>>
beforeAll(async () => {
  server = await runWithServer()
  await logIn(server, phone)
  hearRewards(make(BaseController))
})
afterAll(() => server.close())

test('what a record earns on another phone shows here: card, task, levels and ledger', async () => {
  const { client, calendar } = await server.phone(phone)
  // Made before the upload, so that its card can only show the new points if it follows the user.
  const tasks = make(OperationsController)
  await vi.waitFor(() => expect(tasks.operations).not.toEqual([]))
  const [{ id, expValue }] = tasks.operations as [OperationsController['operations'][0]]
  const attribute = JSON.stringify({ todayTaskId: id })
  const record = { uuid: 11, updated_at: '2024-03-05 08:00:00.000000', calendar_uuid: calendar.uuid, form_name: 'voice_record', content: '{}', attribute }
  await client.upload({ DbMenstruation: [record] })

  await vi.waitFor(() => expect(showOperationsDoneRewardView).toHaveBeenCalledOnce())
  await vi.waitFor(() => expect(tasks.membershipCard).toMatchObject({ currentPoints: expValue, quenletCoins: 5 }))
  expect(getLoginUser()!.isSync).toBe(true)
  // The finished task is looked for in a new controller, which asks the server for the list again
  // on its own.
  const [again, levels, ledger] = [make(OperationsController), make(OperationsLevelsController), make(QuenletRecordsController)]
  await vi.waitFor(() => expect(again.operations[0]).toMatchObject({ id, isFinish: true }))
  await vi.waitFor(() => expect(levels.levels).toHaveLength(20))
  // Kept from before the change of tab, to check below that the change has closed it.
  const all = ledger.list
  ledger.onTabChange(LedgerTab.spent)
  // Only an empty page sets this to false, so the empty list below is an answer and not one that
  // is still loading.
  await vi.waitFor(() => expect(ledger.list.hasMore).toBe(false))
  expect([ledger.list.items, all.isClosed]).toEqual([[], true])
})

test('the user wears what he has chosen once the server says so', async () => {
  const page = make(DressUpHomeController)
  await vi.waitFor(() => expect(page.currentCategory).toBeDefined())
  page.currentCategoryIndex = page.categories.findIndex(({ id }) => id === 'avatar_frame')
  const frame = page.currentCategory!.items[1]!
  await page.onApplyDressUp(frame)
  // The user's own attribute is checked, not the page, since that is where the choice has to end
  // up.
  await vi.waitFor(() => expect(getLoginUser()!.getAttr(DbAttributes.avatarFrame)).toBe(frame.imageUrl))
})
