/*
 * Conversations are driven from both ends: the system pushes a start or a call to a mobile number,
 * and the test answers through the page by typing, tapping or holding the talk button. The replies
 * come from a test responder and are known by their opening words. Each test starts its own
 * system, so no talk carries over to the next.
 */
import { expect, test } from 'vitest'
import { giveMicrophone, holdTalkButton } from '#app/features/voice/testing/microphone.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

const mobile = '13800000001'

/**
 * Texts come in document order, so one comparison checks order, gaps and repeats together.
 */
const bubbles = ({ page }: Phone) => page.locator('.bubble').allInnerTexts()

async function say({ page }: Phone, text: string) {
  await page.getByRole('textbox').last().fill(text)
  await page.keyboard.press('Enter')
  // This waits only for the speaker's own bubble; an answer has to be awaited by the caller.
  await page.locator('.own').getByText(text).waitFor()
}

test('a talk stands there once, whole and in order, after a cut link and a killed phone', async () => {
  const system = await startSystem()
  const phone = await openHome(system, { mobile, alone: true })
  await system.push(mobile, 'ChatStartRequest')
  await press(phone, '我知道了')
  await press(phone, '键盘')
  await say(phone, '最近游泳了吗')
  // A locator is looked up anew at each use, so the same one finds the second answer further down
  // with `nth(1)`.
  const answer = phone.page.getByText(/^（测试/)
  await answer.waitFor()
  await say(phone, '上周去公园了吗')
  await answer.nth(1).waitFor()
  await phone.keepApp()
  await phone.goOffline()
  // Said without network, this line gets no answer before the kill, so it has to survive on the
  // phone and be answered later.
  await say(phone, '外婆来过吗')
  await phone.page.getByText('现在没有网络').waitFor()

  await phone.kill()
  await phone.goOnline()
  await phone.open()
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await system.push(mobile, 'ChatStartRequest')
  // `[^]*` also runs across line breaks. For '游泳' the bubble must quote 「游泳」 and end in 。, so an
  // answer that is cut off or belongs to another question does not match.
  const answerTo = (word: string) => expect.stringMatching(new RegExp(`^（测试回复）[^]*「${word}」[^]*。$`))
  const [swim, park, visit] = ['游泳', '公园', '外婆'].map(answerTo)
  // One greeting and three pairs make seven bubbles. A second greeting from the second push, or a
  // line sent twice, would make the list longer and fail.
  await expect.poll(() => bubbles(phone)).toEqual(['今天过得怎么样？', '最近游泳了吗', swim, '上周去公园了吗', park, '外婆来过吗', visit])
})

test('a call shows over any page; refused it is gone, taken it opens the talk, which is listed', async () => {
  const system = await startSystem()
  const phone = await openHome(system, { mobile })
  await phone.page.evaluate(`void phone.pages.toNamed('/home/pelloqTask')`)
  await phone.page.getByRole('button', { name: '月历' }).waitFor()
  await system.push(mobile, 'PhoneCallRequest')
  await press(phone, '挂断')
  // The refused call has to be gone before the next push, or the press on '接听' might hit the old
  // one.
  await phone.page.getByText('邀请与您聊一聊').waitFor({ state: 'detached' })
  await system.push(mobile, 'PhoneCallRequest')
  await press(phone, '接听')
  await press(phone, '我知道了')
  await phone.page.getByText('今天过得怎么样？').waitFor()
  await press(phone, '聊天记录')
  await phone.page.getByRole('button', { name: '今天过得怎么样？' }).click()
  await press(phone, '键盘')
})

test('what is said while the talk button is held is answered, also when the page is left before it is understood', async () => {
  const system = await startSystem()
  const phone = await openHome(system, { mobile })
  const { page } = phone
  await giveMicrophone(phone)
  await page.getByRole('button', { name: '我的' }).waitFor()
  await page.evaluate(`void phone.pages.toNamed('/home/live-chat')`)
  await press(phone, '我知道了')
  const finger = await holdTalkButton(phone)
  // A wave that is not quiet shows that sound really arrives from the microphone before the three
  // seconds are counted.
  await page.locator('.held .wave:not(.quiet)').waitFor()
  await page.waitForTimeout(3000)
  // The system is stopped before the finger lifts, so that recognition cannot finish before the
  // page is left. `freeze` hands back the function that lets it go on.
  const goOn = system.freeze()
  await finger.lift()
  await page.getByText('正在识别').waitFor()
  await press(phone, '返回')
  await page.getByText('嗨，宝贝！').waitFor({ state: 'detached' })
  goOn()
  await page.evaluate(`void phone.pages.toNamed('/home/live-chat')`)
  await page.getByText(/^（测试回复）/).waitFor()
})
