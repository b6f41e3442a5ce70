import { existsSync, statSync } from 'node:fs'
import { openPhone } from '#tests/support/phone.ts'
import { builtApp, startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'

/** By the sizes of the served files: the browser may have kept some. */
export async function measure(): Promise<Figure[]> {
  const phone = await openPhone(await startSystem())
  await phone.page.evaluate(() => navigator.serviceWorker.ready.then((worker) => worker.unregister()))
  const scripts = new Set<string>()
  phone.page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (pathname.endsWith('.js') && pathname !== '/service-worker.js') scripts.add(pathname)
  })
  await phone.page.reload()
  await phone.page.locator('#launch').waitFor({ state: 'detached' })
  const folder = await builtApp()
  const value = [...scripts].reduce((sum, path) => sum + compressedSize(folder + path), 0) / 1000
  return [{ name: 'script before the first page, compressed', unit: 'KB', value, goal: 300 }]
}

function compressedSize(file: string) {
  return statSync(existsSync(`${file}.br`) ? `${file}.br` : file).size
}
