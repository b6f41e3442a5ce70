/*
 * Checks how long notices stay, with a clock moved by hand: when their page closes or is covered,
 * and when their reading time is over. The list of notices is shared by the whole module, so each
 * test empties it first.
 */
import { expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { noRoom } from '#app/base/storage-error.ts'
import { showDialog } from '../dialog/dialog.ts'
import { definePage } from '../navigation/page.ts'
import { push, topEntry } from '../navigation/stack.ts'
import { notices, snackbar } from './snackbar.ts'

const page = definePage({ name: 'note', view: async () => ({ default: {} }) })

test.each([
  ['closes', () => topEntry()!.close()],
  ['is covered by another one', () => void push(page)],
])('a notice goes when its page %s, but not what the page says at that moment', async (_, change) => {
  const clock = new ManualClock('2024-03-10T20:00')
  setClock(clock)
  notices.length = 0
  void push(page)
  snackbar('提示', '内容不能为空')
  snackbar('网络连接', '未连接', { isGeneral: true })
  // Past the 300 milliseconds in which a page's last words are spared, but short of the 2000 after
  // which short notices end by themselves.
  await clock.advance(1000)
  snackbar('提示', '已保存')
  // A dialog that opens and closes above the page takes none of its notices along.
  void showDialog({})
  topEntry()!.close()
  expect(notices).toHaveLength(3)
  change()
  expect(notices.map(({ message }) => message)).toEqual(['未连接', '已保存'])
})

test('a long notice can be read to its end', async () => {
  const clock = new ManualClock('2024-03-10T20:00')
  setClock(clock)
  notices.length = 0
  const { message } = noRoom('disk full')
  for (const text of [message, '已保存']) snackbar('错误', text)
  // By now the short notice has ended after 2000 milliseconds, while one of more than 25
  // characters has 7000.
  await clock.advance(6000)
  expect(notices.map((notice) => notice.message)).toEqual([message])
})
