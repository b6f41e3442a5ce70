/*
 * Types into a sample number field in a real browser and compares what it shows with the value it
 * reports.
 */
import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'

test('a number is what its digits say, and stays as it is typed', async () => {
  const { page, open } = await samplesOnPhone()
  await open('pickers/Fields')
  const amount = page.getByLabel('奶量')
  await amount.fill('')
  // The rows build on each other, as the field isn't emptied between them: letters and a second
  // point are dropped.
  for (const [typed, shown, number] of [['3。', '3.', '3'], ['5ml', '3.5', '3.5'], ['.', '3.5', '3.5']] as const) {
    await amount.pressSequentially(typed)
    expect(await amount.inputValue()).toBe(shown)
    await page.getByText(`"amount": ${number},`).waitFor()
  }
  // A point without digits is no number, so no amount is reported.
  await amount.fill('.')
  expect(await page.getByText('"amount"').count()).toBe(0)
})
