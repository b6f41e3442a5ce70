/*
 * Checks what of a pregnant woman's counting is kept and what the father gets to see in the
 * calendar they share. Her count of movements goes on after she has left the page and after the
 * app was killed, while a contraction that is under way is over once she leaves its page. The
 * father's phone is opened last, so it shows what has reached the server by then.
 */
import { expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, shareCalendar } from './entrance.ts'

const open = (phone: Phone, tool: string) => phone.page.evaluate(`void phone.pages.toNamed('/home/pregnant/${tool}')`)

test('a count of movements outlives the app, a contraction ends with its page; the father sees only what is over', async () => {
  const system = await startSystem()
  await shareCalendar(system, '13800000001', '13800000002')
  const her = await openHome(system, { mobile: '13800000001', alone: true })
  await open(her, 'fetal-movement-counting')
  await press(her, '开始')
  const move = () => her.page.getByRole('button', { name: '动一下，点一下' })
  // The pattern takes in the whole text, so a 2 is not found in 12.
  const counted = (taps: number) => her.page.getByRole('definition').filter({ hasText: new RegExp(`^${taps}$`) }).waitFor()
  await move().click()
  await move().click()
  await press(her, '返回')
  // The old page has to be gone before the tool is opened again, or its count could be taken for
  // the new one.
  await move().waitFor({ state: 'detached' })
  await open(her, 'fetal-movement-counting')
  await counted(2)
  await her.kill()
  await her.open()
  await her.page.getByRole('button', { name: '我的' }).waitFor()
  await open(her, 'fetal-movement-counting')
  await counted(2)
  // A tap after the restart makes 3 of the 2, so the count is continued and not just displayed.
  await move().click()
  await counted(3)
  await press(her, '返回')

  await open(her, 'uterine-contraction-record')
  await press(her, '开始记录')
  await press(her, '宫缩开始')
  await her.page.getByRole('button', { name: '宫缩结束' }).waitFor()
  await press(her, '返回')

  const him = await openHome(system, { mobile: '13800000002' })
  await open(him, 'uterine-contraction-record')
  await press(him, '开始记录')
  await him.page.getByRole('cell', { name: '-', exact: true }).waitFor()
  await press(him, '返回')
  await open(him, 'fetal-movement-counting')
  // The start button shows that no count is running for him. Waiting for it comes first because
  // count looks just once, and would also find 0 on a page that isn't drawn yet.
  await him.page.getByRole('button', { name: '开始', exact: true }).waitFor()
  expect(await him.page.getByText('有效胎动:').count()).toBe(0)
})
