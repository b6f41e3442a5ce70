/*
 * Adds up the compressed size of the scripts that the app requests before its launch screen goes.
 * A hook set before the reload notes that moment in the page, and the requests finished by then
 * and after are sorted by it. Sizes come from the built files on disk.
 */
import { existsSync, statSync } from 'node:fs'
import type { Request } from 'playwright-core'
import { openPhone } from '#tests/support/phone.ts'
import { builtApp, startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'

declare let firstPageAt: number

/** By the sizes of the served files: the browser may have kept some. */
export async function measure(): Promise<Figure[]> {
  const { page } = await openPhone(await startSystem())
  await page.addInitScript(noteFirstPage)
  const requests: Request[] = []
  page.on('requestfinished', (request) => requests.push(request))
  await page.reload({ waitUntil: 'networkidle' })
  await page.locator('#launch').waitFor({ state: 'detached' })
  const end = await page.evaluate(() => firstPageAt)
  // Both times are milliseconds since 1970, which is why the hook takes Date.now() and not
  // performance.now().
  const paths = requests.filter((request) => request.timing().startTime < end).map((request) => new URL(request.url()).pathname)
  const scripts = new Set(paths.filter((path) => path.endsWith('.js')))
  const folder = await builtApp()
  const value = [...scripts].reduce((sum, path) => sum + compressedSize(folder + path), 0) / 1000
  return [{ name: 'script before the first page, compressed', unit: 'KB', value, goal: 260 }]
}

/** What is loaded once the launch screen goes holds up nobody. */
function noteFirstPage() {
  const { remove } = Element.prototype
  // A plain function, as an arrow function would not receive the removed element as this. The time
  // is noted before the element goes, so it is there once the wait for its detachment ends.
  Element.prototype.remove = function () {
    if (this.id === 'launch') Object.assign(window, { firstPageAt: Date.now() })
    remove.call(this)
  }
}

function compressedSize(file: string) {
  return statSync(existsSync(`${file}.br`) ? `${file}.br` : file).size
}
