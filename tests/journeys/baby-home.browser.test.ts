import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { openMenuOf, swipe } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { makeChild, openHome, press, publish } from './entrance.ts'

const entryOf = ({ page }: Phone, text: string) => page.getByRole('article').filter({ hasText: text })

async function make(phone: Phone, name: string) {
  await makeChild(phone, name)
  await press(phone, '立即开始记录')
  await phone.page.getByRole('heading', { name, exact: true }).waitFor()
}

test('a first child is at home at once; with a sister nothing of one is seen or written at the other', async () => {
  const phone = await openHome(await startSystem())
  const { page } = phone
  await page.evaluate(`void phone.pages.toNamed('/home/babyHome')`)
  await press(phone, '创建宝宝成长日记')
  await make(phone, '小满')
  await page.getByText('小宝宝小满加入我们').waitFor()
  await press(phone, '跳过')
  await publish(phone, '会笑了')
  await entryOf(phone, '会笑了').getByText(/我记下了|随时再写给我/).waitFor()
  const nappies = (last: string) => page.getByRole('button', { name: `换尿布 ${last}` })
  await nappies('暂无').click()
  for (const name of ['嘘嘘', '完成']) await press(phone, name)
  await nappies('嘘嘘').waitFor()

  await atRest(page)
  await swipe(page, { x: 40, y: 400 }, 300)
  await press(phone, '添加宝宝')
  await make(phone, '小荷')
  await publish(phone, '睡了一整夜')
  await entryOf(phone, '睡了一整夜').waitFor()
  expect(await entryOf(phone, '会笑了').count()).toBe(0)
  await nappies('暂无').waitFor()

  await press(phone, '切换日历')
  await press(phone, '小满')
  await entryOf(phone, '会笑了').waitFor()
  await entryOf(phone, '睡了一整夜').waitFor({ state: 'detached' })

  const choose = async (action: string) => {
    await openMenuOf(entryOf(phone, '会笑了'))
    await page.getByRole('menuitem', { name: action }).click()
  }
  await choose('修改我说的话')
  await page.getByRole('textbox', { name: '内容' }).fill('会笑了，还出了声')
  await press(phone, '完成')
  await entryOf(phone, '还出了声').waitFor()
  await choose('修改标签')
  await press(phone, '新增标签')
  await page.getByRole('textbox', { name: '新增标签' }).fill('第一次')
  await press(phone, '确定')
  await press(phone, '保存')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await choose('修改标签')
  await page.getByRole('dialog').getByText('第一次').waitFor()
  await page.goBack()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await choose('删除')
  await entryOf(phone, '会笑了').waitFor({ state: 'detached' })
})
