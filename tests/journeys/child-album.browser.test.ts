import type { Locator } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { Client } from '#server/testing/client.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

declare const phone: {
  pages: { toNamed(name: string): unknown }
  photoLibrary: { add(files: File[]): Promise<unknown> }
}

const [mother, father] = ['13800000001', '13800000002']
let system: System
let his: { client: Client; calendar: { id: number; uuid: number } }
let phones: Record<'her' | 'him', Phone>

beforeAll(async () => {
  system = await startSystem()
  his = await shareChild()
  phones = { her: await openChild(mother), him: await openChild(father) }
})

async function shareChild() {
  const logInAs = async (mobile: string) => {
    const client = await Client.open(`http://localhost:${system.port}`)
    await client.logIn(mobile, () => system.smsCode(mobile))
    return client
  }
  const card = { baby_name: '小满', baby_birthday: '2024-03-01 08:00:00.000000' }
  const attribute = JSON.stringify({ AppsCalendarBabyCard: card })
  const { calendar } = await (await logInAs(mother)).call('/calendar/create', {
    calendar: JSON.stringify({ uuid: 71, style: 'childrenCalendar', attribute }),
    apps_user: JSON.stringify({ uuid: 72 }),
  })
  const client = await logInAs(father)
  await client.call('/calender/join', { invite_code: `${calendar.id}-${calendar.invite_code}` })
  return { client, calendar }
}

const open = ({ page }: Phone, name: string) => page.evaluate((name) => void phone.pages.toNamed(name), name)

/** A phone on the child's home, past the hint that is shown there once. */
async function openChild(mobile: string) {
  const phone = await openHome(system, { mobile })
  await open(phone, '/home/babyHome')
  await press(phone, '跳过')
  return phone
}

const takePhotos = ({ page }: Phone) =>
  page.evaluate(async () => {
    const canvas = new OffscreenCanvas(60, 40)
    canvas.getContext('2d')!.fillRect(0, 0, 30, 40)
    const picture = await canvas.convertToBlob({ type: 'image/jpeg' })
    const days = ['2025-03-05', '2025-03-06', '2025-08-01']
    const fileOf = (day: string) => new File([picture], `${day}.jpg`, { type: 'image/jpeg', lastModified: Date.parse(`${day}T12:00`) })
    await phone.photoLibrary.add(days.map(fileOf))
  })

test('a weight that the father enters stands on the growth curve that the mother opens from the child\'s home', async () => {
  const { her } = phones
  const { id: calendar_id, uuid: calendar_uuid } = his.calendar
  const time = '2024-06-10 08:00:00.000000'
  const entry = { uuid: 74, form_name: 'weight', content: '{"weight":"4.7"}', event_date: time, created_at: time, updated_at: time }
  await his.client.upload({ DbMenstruation: [{ calendar_id, calendar_uuid, ...entry }] })
  await press(her, '成长曲线')
  await her.page.getByText('偏低 z: -2.53').waitFor()
  await her.page.getByRole('tab', { name: '体重曲线' }).click()
  const bar = her.page.getByRole('img', { name: '第3月 4.7' })
  await expect.poll(async () => (await bar.boundingBox())?.x).toBeLessThan(390)
  await press(her, '返回')
})

test('photos go into the child\'s album once, and the other parent sees them by year and month', async () => {
  const { her, him } = phones
  await takePhotos(her)
  await press(her, '云相册')
  const pick = async () => {
    for (const name of ['更多', '添加照片、视频']) await press(her, name)
    await her.page.getByRole('checkbox').nth(2).waitFor()
  }
  await pick()
  for (const position of [1, 3]) await her.page.getByRole('checkbox', { name: `图片${position},` }).click()
  await her.page.getByRole('button', { name: /^确认/ }).click()
  await her.page.getByRole('article').nth(1).waitFor()
  await pick()
  const isBanned = () => her.page.getByRole('checkbox').evaluateAll((photos) => photos.map((photo) => photo.matches(':disabled')))
  await expect.poll(isBanned).toEqual([true, false, true])

  await press(him, '云相册')
  await expect.poll(() => him.page.getByRole('article').allTextContents()).toEqual(['8月1 张照片', '3月1 张照片'])
  await him.page.getByRole('heading', { name: '2025年' }).first().waitFor()
})

test('a relation gets its photo without a network, though the other parent used its name meanwhile', async () => {
  const { her, him } = phones
  await her.keepApp()
  await her.goOffline()
  const { id: calendarId, uuid: calendarUuid } = his.calendar
  const label = DbTags.of({ uuid: 73, calendarId, calendarUuid, name: '奶奶', tagType: ['userTags'], updatedAt: '2024-03-05 08:09:10.000000' })
  await his.client.upload({ DbTags: [label.toJson()] })
  await open(her, '/home/birthday-record')
  await press(her, '显示更多')
  await her.page.getByRole('menuitem', { name: '新增' }).click()
  await her.page.getByLabel('小满与她/他的关系是？').fill('奶奶')
  await press(her, '创建')
  const middleOf = async (part: Locator) => part.boundingBox().then((box) => box!.x + box!.width / 2)
  const tab = her.page.getByRole('tab', { name: '奶奶' })
  await expect.poll(async () => await middleOf(her.page.locator('.mark')) - await middleOf(tab)).toBeCloseTo(0, 0)
  const takePhoto = async (relative: string) => {
    const camera = her.page.waitForEvent('filechooser')
    // The pages beside it have such buttons, too.
    await her.page.locator('.sheet', { hasText: `和${relative}的合影` }).getByRole('button', { name: '上传' }).last().click()
    await (await camera).setFiles('app/platform/testing/beach.jpg')
    await her.page.getByRole('button', { name: '查看合影' }).last().waitFor()
  }
  await takePhoto('奶奶')

  await her.goOnline()
  await open(him, '/home/birthday-record')
  for (const { page } of [her, him]) {
    await page.getByRole('tab', { name: '奶奶' }).waitFor()
    const photo = page.getByRole('button', { name: '查看合影' }).locator('img')
    await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  }
  await press(her, '显示更多')
  await her.page.getByRole('menuitem', { name: '爸爸' }).click()
  await takePhoto('爸爸')
  await him.page.getByRole('tab', { name: '爸爸' }).waitFor()
  const tags = await his.client.download('DbTags')
  expect(tags.find(({ name }) => name === '奶奶')).toMatchObject({ uuid: 73, tag_type: ['userTags', 'birthdayRecord'] })
})
