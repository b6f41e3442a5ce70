/*
 * Plays through the timeline in a real browser against a test system: writing, answers of the
 * assistant, pinning, other days, the calendar and deleting. One system and one phone serve all
 * the tests, so cards written earlier are still there later. Each test therefore finds its cards
 * by words of their own, and puts back what it changes on the page, such as its size.
 */
import { beforeAll, expect, test } from 'vitest'
import { openHome, openOtherDay, press, publish } from '#tests/journeys/entrance.ts'
import { atRest } from '#tests/support/at-rest.ts'
import { openMenuOf } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'

const mobile = '13800000001'
let system: System
let phone: Phone

beforeAll(async () => {
  system = await startSystem()
  phone = await openHome(system, { mobile })
})

const cardOf = (text: string) => phone.page.getByRole('article').filter({ hasText: text })

async function write(text: string) {
  await publish(phone, text)
  await cardOf(text).waitFor()
}

/** The beginnings of all cards that are touched from now on. */
const noteChanges = () =>
  phone.page.evaluate(() => {
    const touched = new Set<string>()
    // A change of characters has a text node as its target, which has no `closest`, so its parent
    // is asked.
    const cardOf = ({ target }: MutationRecord) => (target as Element).closest?.('article') ?? target.parentElement?.closest('article')
    const note = (changes: MutationRecord[]) => {
      // A card is known by its first paragraph, and the set holds it once however often it
      // changes.
      for (const card of changes.map(cardOf)) if (card) touched.add(card.querySelector('p')!.textContent!)
    }
    new MutationObserver(note).observe(document.querySelector('main')!, { subtree: true, childList: true, characterData: true })
    // Put on the window so that the test can read the set by name in a later call.
    Object.assign(window, { touched })
  })

test('on a small phone one sees what one has written, also while it is answered', async () => {
  const { page } = phone
  await page.setViewportSize({ width: 320, height: 568 })
  const list = page.locator('main .list')
  // The second text repeats a sentence eight times to make a tall card for the small screen.
  for (const text of ['今天带宝宝去公园，看到了很多小鸭子', `回家路上下雨了，${'我们在亭子里等了很久。'.repeat(8)}`]) {
    // The list is at its far end before writing, so the new card has to be brought into view by
    // the app.
    await list.evaluate((list) => list.scrollTo(0, list.scrollHeight))
    await write(text)
    // The pattern ends with the full stop, so this waits for the end of the answer and not just
    // its beginning.
    await cardOf(text).getByText(/我记下了.*。$/).waitFor()
    await atRest(page)
    // The card's upper edge lies below that of the list, so its beginning can be seen.
    expect((await cardOf(text).boundingBox())!.y).toBeGreaterThan((await list.boundingBox())!.y)
  }
  await page.setViewportSize({ width: 390, height: 844 })
})

test('the assistant writes into one card while the others stand still, also when nobody looks', async () => {
  await write('早饭吃了小馄饨')
  await cardOf('早饭').getByText(/我记下了.*。$/).waitFor()
  // Earlier changes must have settled, or they would be noted as well.
  await atRest(phone.page)
  await noteChanges()
  await write('带宝宝去公园喂鱼')
  const card = cardOf('喂鱼')
  await card.getByText('测试回复').waitFor()
  // Leaves the page while the answer is still being written, and comes back to find it continued.
  await press(phone, '我的')
  await press(phone, '记录')
  await card.getByText('我记下了').waitFor()
  // The set is spread into an array, which can be passed out of the browser as plain data.
  expect(await phone.page.evaluate('[...touched]')).toEqual(['带宝宝去公园喂鱼'])
})

test('a card shows that the assistant is at work, or why she has no answer, and one tap asks again', async () => {
  await system.push(mobile, 'SayContextError')
  // The system is held still so that the typing status can be seen before the error arrives.
  const goOn = system.freeze()
  await write('宝宝会翻身了')
  const card = cardOf('翻身')
  await card.getByRole('status', { name: '正在输入' }).waitFor()
  goOn()
  await card.getByRole('button', { name: '叶叶没有读懂这条记录，请稍后再试 重试' }).click()
  await card.getByText('测试回复').waitFor()
  expect(await card.getByText('重试').count()).toBe(0)
})

test('another day is chosen above a pinned card and written in; the way home leads back', async () => {
  await write('今天的事')
  await cardOf('今天的事').click()
  await press(phone, '置顶')
  await press(phone, '返回')
  await openOtherDay(phone)
  await phone.page.getByText('这一天还没有记录').waitFor()
  await write('昨天忘了写的')
  // Exactly one card: the pinned one belongs to today's page and mustn't appear here.
  await expect.poll(() => phone.page.getByRole('article').count()).toBe(1)
  await press(phone, '返回今天')
  await cardOf('今天的事').waitFor()
  await cardOf('昨天').waitFor({ state: 'detached' })
})

test('the back button closes the page above the open calendar', async () => {
  const { page } = phone
  const [calendar, above] = [page.getByRole('button', { name: '关闭日历' }), page.getByRole('heading', { name: '孕40周' })]
  await press(phone, '选择日期')
  await calendar.waitFor()
  // With `void` the call returns at once, without waiting for what `toNamed` gives back.
  await page.evaluate(`void phone.pages.toNamed('/home/pregnant')`)
  await above.waitFor()
  await page.goBack()
  await above.waitFor({ state: 'detached' })
  // Going back took away only the upper page; the calendar is still open and is closed by its own
  // button.
  await calendar.waitFor()
  await press(phone, '选择日期')
  await calendar.waitFor({ state: 'detached' })
})

test('a long press offers what can be done with a record', async () => {
  await write('写错了的一句')
  await openMenuOf(cardOf('写错了'))
  await phone.page.getByRole('menuitem', { name: '删除' }).click()
  // The menu item only asks; this second button confirms.
  await press(phone, '删除')
  await cardOf('写错了').waitFor({ state: 'detached' })
})
