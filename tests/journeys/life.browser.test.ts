/*
 * Publishes three records on one phone and checks how 光阴 counts them, sorts them by theme and adds
 * up their minutes. 宝宝 and 旅行 get their record from plain words, 运动 from its tag.
 */
import { test } from 'vitest'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

test('all records are counted in 光阴, also under the themes that their words name, and what lies there is added up', async () => {
  const phone = await openHome(await startSystem())
  const { page } = phone
  for (const minutes of [40, 50]) await publish(phone, `#运动 跑步${minutes}分钟`)
  await publish(phone, '带宝宝去旅行')
  await press(phone, '光阴')
  await page.getByText('记录了 3 条').waitFor()
  await press(phone, '主题')
  for (const name of [/宝宝\s*1条记录/, /旅行\s*1条记录/]) await page.getByRole('button', { name }).waitFor()
  await page.getByRole('button', { name: /运动\s*2条记录/ }).click()
  // 40 and 50 minutes are 90, shown as one hour and a half.
  await page.getByText('1小时30分钟').waitFor()
})
