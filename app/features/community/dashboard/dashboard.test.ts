import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { make } from '#app/kit/controller.ts'
import { openSession } from '#app/link/session/open-session.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { runServer } from '#server/testing/running.ts'
import { DashboardController } from './dashboard-controller.ts'

let server: Awaited<ReturnType<typeof runServer>>
beforeAll(async () => {
  server = await runServer()
  vi.stubGlobal('location', new URL(server.address))
  await openLocalStore()
  await openMirrors()
  await openSession()
  await logIn(server, '13800000001')
})
afterAll(() => server.close())

test('the rail has all channels, and whichever is chosen last shows what lies below it', async () => {
  const page = make(DashboardController)
  await page.onReady()
  expect(page.entries.map(({ type }) => type)).toEqual(['mytindra', 'webview', 'channel', 'channel', 'channel'])
  page.changeIndex(page.entries[2]!)
  const left = page.subChannels!
  page.changeIndex(page.entries[3]!)
  await vi.waitFor(() => expect(page.subChannels!.data).toHaveLength(2))
  expect(page.subChannels!.data[1]).toMatchObject({ title: '带娃路上', isTop: false, child: [{ title: '睡前故事' }, { title: '周末去哪儿' }] })
  expect(left.isClosed).toBe(true)
  page.close()
})
