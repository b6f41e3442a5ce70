import { openPhone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'

export async function measure(): Promise<Figure[]> {
  const phone = await openPhone(await startSystem())
  const scripts: Promise<number>[] = []
  phone.page.on('response', (response) => {
    const size = async () => (await response.request().sizes()).responseBodySize
    if (new URL(response.url()).pathname.endsWith('.js')) scripts.push(size())
  })
  await phone.page.evaluate(() => navigator.serviceWorker.getRegistration().then((kept) => kept?.unregister()))
  await phone.page.reload()
  await phone.page.locator('#launch').waitFor({ state: 'detached' })
  const bytes = (await Promise.all(scripts)).reduce((sum, size) => sum + size, 0)
  return [{ name: 'script before the first page, compressed', unit: 'KB', value: bytes / 1000, goal: 300 }]
}
