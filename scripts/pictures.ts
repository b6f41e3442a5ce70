// Draws the README's strip of pictures, from the demo's records: `node scripts/run.js scripts/pictures.ts`.
import sharp from 'sharp'
import { readSmsCode } from '#server/testing/sms-code.ts'
import { logIn, passGuide, press } from '#tests/journeys/entrance.ts'
import { openPhone } from '#tests/support/phone.ts'
import prepare from '#tests/support/prepare.ts'
import { closeScope } from '#tests/support/scope.ts'
import { startSystem } from '#tests/support/system.ts'
import { people } from './demo/family.ts'
import { fillServer } from './demo/fill.ts'

/**
 * Four pictures of 390 by 844 with gaps of 30 around them make a strip of 1710 by 904.
 */
const [width, height, gap] = [390, 844, 30]

await prepare()
const system = await startSystem()
const readCode = (mobile: string) => readSmsCode(system.dataDir, mobile)
await fillServer({ address: `http://localhost:${system.port}`, readCode, count: 2500, seed: 1 })
await system.smsCode(people.mother.phone)
const phone = await openPhone(system)
const { page } = phone
const tab = (name: string) => page.getByRole('tab', { name })

/** Pictures and fonts come after the words. */
async function take() {
  // Screenshots can hold more pixels than the page is wide, depending on the screen's density;
  // scaled to `width`, they fit the places reckoned for the strip.
  await page.waitForTimeout(3000)
  return sharp(await page.screenshot()).resize(width).toBuffer()
}

// The family's reminders would ask for it, above the cards.
await page.context().grantPermissions(['notifications'])
await passGuide(phone)
await logIn(phone, system, people.mother.phone)
await page.getByRole('article').first().waitFor()
await press(phone, '选择日期')
// Counted from the end: the last but one of the days that the calendar marks as having records.
await page.getByRole('button', { name: /有记录/ }).nth(-2).click()
await press(phone, '关闭日历')
const timeline = await take()

// `void` drops what the call returns, so that Playwright neither waits for it nor has to carry it
// over from the page.
await page.evaluate(`void phone.pages.toNamed('/home/babyHome')`)
await press(phone, '跳过')
const child = await take()

await page.goBack()
await press(phone, '光阴')
await tab('记账').click()
const accountBook = await take()

await tab('日记').click()
await page.getByText('12/2026').first().click()
const diary = await take()

/**
 * Not the order in which they were taken: the diary stands before the account book.
 */
const views = [timeline, child, diary, accountBook]
await sharp({ create: { width: views.length * (width + gap) + gap, height: height + 2 * gap, channels: 3, background: '#ececf1' } })
  .composite(views.map((input, index) => ({ input, left: gap + index * (width + gap), top: gap })))
  .webp({ quality: 85 })
  .toFile('docs/app.webp')
await closeScope()
// Leaves even if something still holds the process open.
process.exit()
