/*
 * Checks the queue of rewards with a dialog that stays open until the test closes it, so that the
 * order of opening, closing and forgetting is in the test's hands.
 */
import { expect, test, vi } from 'vitest'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import { forgetRewards, showOperationsDoneRewardView } from './operations-done-queue.ts'
import { RespShowRewardWindow } from './reward-messages.ts'

vi.mock('#app/kit/overlay/dialog.ts', () => ({ showOverlayDialog: vi.fn() }))
vi.mock('./OperationsDoneView.vue', () => ({ default: {} }))

test('rewards are shown one after another, and to nobody else', async () => {
  const close: (() => void)[] = []
  const dialogs = vi.mocked(showOverlayDialog)
  // Each opened dialog leaves its own way to close it, so the length of the list tells how many
  // have been opened.
  dialogs.mockImplementation(() => new Promise((resolve) => close.push(() => resolve(undefined))))
  const earn = (title: string) => showOperationsDoneRewardView(RespShowRewardWindow.fromJson({ title }))
  const all = ['一', '二', '三'].map(earn)
  await vi.waitFor(() => expect(close).toHaveLength(1))
  close[0]!()
  await vi.waitFor(() => expect(close).toHaveLength(2))
  // The third is still waiting and is dropped; the second is already open and stays.
  forgetRewards()
  close[1]!()
  // The round has to end first, or the fourth would join it and not count as a first one.
  await Promise.all(all)
  // Not awaited, because nobody closes this dialog.
  void earn('四')
  await vi.waitFor(() => expect(close).toHaveLength(3))
  expect(dialogs.mock.calls.map(([, options]) => options!.props)).toMatchObject([
    { title: '一', isFirst: true },
    { title: '二', isFirst: false },
    { title: '四', isFirst: true },
  ])
})
