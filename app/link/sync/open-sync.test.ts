/*
 * Hands the page a SyncFault message as JSON and expects its text in a snackbar; importing
 * open-sync.ts is what registers that type, by way of sync-fault.ts.
 */
import { expect, test } from 'vitest'
import { hearThread } from '#app/base/thread.ts'
import { setNotices } from '../notices.ts'
import './open-sync.ts'

test('the page says what its worker could not sync', () => {
  const said: string[] = []
  setNotices({
    snackbar: (_, text) => void said.push(text),
    confirm: async () => false,
    isUserFree: () => false,
    closeApp() {},
    openLoginHome() {},
    offerUpgrade() {},
  })
  hearThread({ run: { name: 'SyncFault', json: '{"text":"有1条内容没有同步到服务器"}' } })
  expect(said).toEqual(['有1条内容没有同步到服务器'])
})
