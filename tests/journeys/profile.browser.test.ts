/*
 * Changes name and face without network, restarts the app, and follows both to the phone of
 * another family member and back to the user's own settings. Afterwards the same account is
 * deleted, first in vain without network and then for good, which a second device of the user must
 * notice. The last step logs in with the same number and expects a new, nameless user. The face is
 * recognised by its colour, since the photo is plain red.
 */
import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { logIn, openHome, openSmsLogin, press, shareCalendar } from './entrance.ts'

const [mother, father] = ['13800000001', '13800000002']
const name = '小满的妈妈'

/** All red, and far wider than high. */
const takePhoto = ({ page }: Phone) =>
  page.evaluate(async () => {
    const canvas = new OffscreenCanvas(1200, 200)
    const brush = canvas.getContext('2d')!
    brush.fillStyle = 'red'
    brush.fillRect(0, 0, 1200, 200)
    const photo = new File([await canvas.convertToBlob()], 'red.png', { type: 'image/png' })
    // The photo goes straight into the library of the app's phone object, from where changeFace
    // picks it like any other.
    const { photoLibrary } = (globalThis as unknown as { phone: { photoLibrary: { add(files: File[]): Promise<unknown> } } }).phone
    await photoLibrary.add([photo])
  })

async function openSettings(phone: Phone) {
  await press(phone, '我的')
  await phone.page.getByRole('button', { name: '个人设置' }).click()
  await atRest(phone.page)
}

async function changeFace(phone: Phone) {
  await takePhoto(phone)
  await press(phone, '更换头像')
  // The photo that was just added is expected first in the list. After that it is turned by 30
  // before it is confirmed.
  await phone.page.getByRole('checkbox').first().click()
  await press(phone, '确认')
  await phone.page.getByLabel('旋转角度').last().fill('30')
  await press(phone, '完成')
}

async function changeName(phone: Phone) {
  await phone.page.getByRole('button', { name: '称呼' }).click()
  await phone.page.getByLabel('编辑称呼').fill(name)
  await press(phone, '保存')
  // Waits for the new name on the button, so that the change is made before the app is killed.
  await phone.page.getByRole('button', { name: `称呼 ${name}` }).waitFor()
}

const openMembers = ({ page }: Phone) =>
  page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ isShared }) => isShared)
    void phone.pages.toNamed('/home/menstruation/menstruation-apps', { arguments: { current } })
  }`)

/** The colour in the middle of the only face beside the name, or on the page. */
const colourOfFace = (faces: ReturnType<Phone['page']['locator']>) =>
  faces.last().evaluate((face: HTMLImageElement) => {
    const brush = new OffscreenCanvas(1, 1).getContext('2d')!
    // The whole picture is drawn onto a single pixel. An image that hasn't loaded has no width and
    // is left out, which gives 0,0,0 and lets the poll try again.
    if (face.naturalWidth) brush.drawImage(face, 0, 0, 1, 1)
    const [red = 0, green = 0, blue = 0] = brush.getImageData(0, 0, 1, 1).data
    // The limits leave room for small shifts of colour when the picture is stored anew. Any other
    // colour is returned as numbers, so that a failing test names it.
    return red > 200 && green < 60 && blue < 60 ? 'red' : [red, green, blue].join()
  })

test('a name and a face that were changed without network outlive the app and reach the family; then the account goes', async () => {
  const system = await startSystem()
  await shareCalendar(system, mother, father)
  const [phone, other] = [await openHome(system, { mobile: mother, alone: true }), await openHome(system, { mobile: father })]
  // The list of members is open before anything changes, so name and face must come to a page that
  // is already being shown.
  await openMembers(other)
  await openSettings(phone)
  await phone.keepApp()
  await phone.goOffline()
  await changeFace(phone)
  await changeName(phone)

  // The app is dead when the network returns. What was changed can therefore reach the family only
  // from what the phone had stored.
  await phone.kill()
  await phone.goOnline()
  await phone.open()
  const member = other.page.locator('.member').filter({ hasText: name })
  await expect.poll(() => colourOfFace(member.locator('img'))).toBe('red')
  // After another start the user's own settings must show the same name and face.
  await phone.open()
  await openSettings(phone)
  await phone.page.getByRole('button', { name: `称呼 ${name}` }).waitFor()
  const face = phone.page.getByRole('button', { name: '更换头像' }).locator('img')
  await expect.poll(() => colourOfFace(face)).toBe('red')

  // A second device of the same user, which has to learn that the account is gone.
  const tablet = await openHome(system, { mobile: mother })
  const id = async () => /用户ID: (\d+)/.exec(await phone.page.getByText('用户ID').innerText())![1]!
  await press(phone, '注销账户')
  // Without network the deletion is refused with a message. The form keeps the ID, so the second
  // press of 确定 needs no new input.
  await phone.goOffline()
  await phone.page.getByLabel('输入您的用户ID').fill(await id())
  await press(phone, '确定')
  await phone.page.getByText('没有连上网络').waitFor()
  await phone.goOnline()
  await press(phone, '确定')
  await tablet.page.getByText('账户已注销').waitFor()
  await openSmsLogin(phone)
  await logIn(phone, system, mother)
  await openSettings(phone)
  // The number is free again, but the name of the deleted account must not come back with it.
  await phone.page.getByRole('button', { name: '称呼 匿名用户' }).waitFor()
})
