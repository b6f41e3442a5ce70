import { expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { noRoom } from '#app/base/storage-error.ts'
import { Entry } from '../navigation/entry.ts'
import { definePage } from '../navigation/page.ts'
import { notices, snackbar } from './snackbar.ts'

test('a notice goes with its page, but not what the page says while it closes', async () => {
  const clock = new ManualClock('2024-03-10T20:00')
  setClock(clock)
  const page = new Entry(definePage({ name: 'note', view: async () => ({ default: {} }) }), { name: 'note', frame: {} }, {})
  page.open()
  snackbar('提示', '内容不能为空')
  snackbar('网络连接', '未连接', { isGeneral: true })
  await clock.advance(1000)
  snackbar('提示', '已保存')
  page.close()
  expect(notices.map(({ message }) => message)).toEqual(['未连接', '已保存'])
})

test('a long notice can be read to its end', async () => {
  const clock = new ManualClock('2024-03-10T20:00')
  setClock(clock)
  notices.length = 0
  const { message } = noRoom('disk full')
  for (const text of [message, '已保存']) snackbar('错误', text)
  await clock.advance(6000)
  expect(notices.map((notice) => notice.message)).toEqual([message])
})
