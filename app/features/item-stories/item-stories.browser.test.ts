/*
 * Clicks through the guide and its example story, finishes it and opens the page a second time,
 * where the list must be there at once.
 */
import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { atRest } from '#tests/support/at-rest.ts'

test('the guide leads over the example to the things, and then comes no more', async () => {
  const { page, open } = await samplesOnPhone()
  const press = async (name: string) => {
    // The name must match in full, and the last match is taken, since more than one button may
    // bear it.
    await page.getByRole('button', { name, exact: true }).last().click()
    await atRest(page)
  }
  await open('stories/ItemStories')
  await press('下一步')
  await press('下一步')
  await press('查看完整故事')
  await press('怀念')
  await page.getByText('谢谢你的反馈！你选择了: 怀念').waitFor()
  await press('返回')
  await press('查看完整故事')
  await page.getByText('示例故事').waitFor()
  expect(await page.getByText('你的感受?').count()).toBe(0)
  await press('返回')
  await press('下一步')
  await press('下一步')
  await press('开始记录')

  await open('stories/ItemStories')
  await page.getByRole('button', { name: /^生日熊玩偶/ }).click()
  await page.getByText('闺蜜阿宁').waitFor()
})
