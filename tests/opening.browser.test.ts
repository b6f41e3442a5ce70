import { createHash } from 'node:crypto'
import { cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { builtApp, startSystem } from '#tests/support/system.ts'

test('the app opens, and opens again without network', async () => {
  const phone = await openPhone(await startSystem())
  await firstPageOf(phone)
  await phone.page.evaluate(async () => void (await navigator.serviceWorker.ready))
  await phone.goOffline()
  await phone.open()
  await firstPageOf(phone)
})

const firstPageOf = (phone: Phone) => phone.page.locator('#launch').waitFor({ state: 'detached' })

test('the app opens also when the database is ready long before its other code is here', async () => {
  const phone = await openPhone(await startSystem())
  await firstPageOf(phone)
  const { page } = phone
  await page.addInitScript(noteFirstWord)
  const code = /\/code\/start-.*\.js$/
  await page.route(code, async (route) => {
    await page.locator('html[data-worker-spoke]').waitFor()
    await route.continue()
  })
  await Promise.all([page.waitForRequest(code), page.reload({ waitUntil: 'commit' })])
  // Before that the new page may not even have its launch screen, which would pass for gone.
  await page.locator('html[data-worker-spoke]').waitFor()
  await firstPageOf(phone)
  // Code for later may still be on its way when the page closes.
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

function noteFirstWord() {
  window.Worker = class extends Worker {
    constructor(...given: ConstructorParameters<typeof Worker>) {
      super(...given)
      this.addEventListener('message', () => document.documentElement.setAttribute('data-worker-spoke', ''))
    }
  }
}

test('of two windows the one goes on that was chosen, or that is left', async () => {
  const phone = await openPhone(await startSystem())
  await firstPageOf(phone)
  const other = await phone.openPage()
  await other.getByText('在这里继续').click()
  await phone.page.getByText('回到这里').click()
  await other.getByText('回到这里').waitFor()
  await firstPageOf(phone)

  await other.reload()
  await other.getByText('在这里继续').waitFor()
  await phone.page.close()
  await other.locator('.launch-notice').waitFor({ state: 'detached' })
})

test('a new version comes whole or not at all', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'app-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  await cp(await builtApp(), folder, { recursive: true })
  const system = await startSystem({ APP_DIR: folder })
  const phone = await openPhone(system)
  await phone.page.evaluate(async () => void (await navigator.serviceWorker.ready))

  const [page, worker] = [join(folder, 'index.html'), join(folder, 'service-worker.js')]
  const oldPage = await readFile(page, 'utf8')
  const newPage = oldPage.replace('<title>', '<title>新')
  await writeServed(page, newPage)
  await writeServed(worker, `${await readFile(worker, 'utf8')};`)
  await system.restart()
  expect(await titleAfterUpdate(phone)).toBe('叶叶手记')

  const code = await readFile(worker, 'utf8')
  await writeServed(worker, code.replace(hashOf(oldPage), hashOf(newPage)).replace('"version":"', '$&2'))
  await system.restart()
  expect(await titleAfterUpdate(phone)).toBe('新叶叶手记')
})

const hashOf = (text: string) => createHash('sha256').update(text).digest('base64')

async function writeServed(path: string, text: string) {
  await writeFile(path, text)
  for (const packed of ['.br', '.gz']) await rm(path + packed, { force: true })
}

/** Lets the phone fetch the version that the server has now, then opens the app again. */
async function titleAfterUpdate(phone: Phone) {
  await phone.page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    await registration.update()
    const worker = registration.installing
    if (worker) await new Promise<void>((done) => worker.addEventListener('statechange', () => {
      if (/activated|redundant/.test(worker.state)) done()
    }))
  })
  await phone.open()
  return phone.page.title()
}
