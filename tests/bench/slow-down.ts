import type { Page } from 'playwright-core'

/** Makes a phone of this machine: so many times slower, until the page is closed. */
export async function slowDown(page: Page, rate = 4) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate })
  return session
}
