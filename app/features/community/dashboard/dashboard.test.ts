/*
 * Runs the dashboard's controller against a test server with a logged-in user. It loads the rail,
 * chooses two channels in quick succession and checks that the page shows the second one's list.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { make } from '#app/kit/controller.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { runWithServer } from '#app/link/testing/run-with-server.ts'
import { DashboardController } from './dashboard-controller.ts'

let server: Awaited<ReturnType<typeof runWithServer>>
beforeAll(async () => {
  server = await runWithServer()
  await logIn(server, '13800000001')
})
afterAll(() => server.close())

test('the rail has all channels, and whichever is chosen last shows what lies below it', async () => {
  const page = make(DashboardController)
  await page.onReady()
  expect(page.entries.map(({ type }) => type)).toEqual(['mytindra', 'webview', 'channel', 'channel', 'channel'])
  page.changeIndex(page.entries[2]!)
  const left = page.subChannels!
  // Chosen without waiting for the first channel's rows, so the switch may happen while they are
  // still under way. `left` was taken before it, because `subChannels` now holds another
  // controller.
  page.changeIndex(page.entries[3]!)
  await vi.waitFor(() => expect(page.subChannels!.data).toHaveLength(2))
  expect(page.subChannels!.data[1]).toMatchObject({ title: '带娃路上', isTop: false, child: [{ title: '睡前故事' }, { title: '周末去哪儿' }] })
  expect(left.isClosed).toBe(true)
  page.close()
})
