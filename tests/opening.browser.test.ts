/*
 * The app is opened under bad conditions: no network, no space, slow or missing code, a second
 * window, and updates that arrive broken or late. Tests that need a changed server work on a
 * temporary copy of the built app, edit its files and restart the system. The phone's service
 * worker and its caches are then judged by what the page shows and which caches exist. Functions
 * handed to `evaluate` run in the page and can use nothing from this module.
 */
import { createHash } from 'node:crypto'
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { openHome, press } from '#tests/journeys/entrance.ts'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { builtApp, startSystem } from '#tests/support/system.ts'

test('the app opens, and opens again without network', async () => {
  const phone = await openPhone(await startSystem())
  await firstPageOf(phone)
  await phone.keepApp()
  await phone.goOffline()
  await phone.open()
  await firstPageOf(phone)

  // The second half starts with the app installed but its caches emptied, so it has to notice the
  // loss and fill them again before the network goes.
  await phone.goOnline()
  await phone.page.evaluate(async () => {
    for (const name of await caches.keys()) await caches.delete(name)
  })
  await phone.open()
  await phone.keepApp()
  await expect.poll(() => phone.page.evaluate(async () => !!(await caches.match('/')))).toBe(true)
  await phone.goOffline()
  await phone.open()
  await firstPageOf(phone)
})

test('a full phone opens the app, too', async () => {
  const phone = await openPhone(await startSystem())
  await firstPageOf(phone)
  const session = await phone.page.context().newCDPSession(phone.page)
  // One byte of quota for this origin leaves no room to store anything, so the reload has to get
  // by without.
  await session.send('Storage.overrideQuotaForOrigin', { origin: new URL(phone.page.url()).origin, quotaSize: 1 })
  await phone.page.reload()
  await firstPageOf(phone)
})

/**
 * The launch screen leaves the document when the app has taken over, so its absence means that the
 * first page is there. Called too early in a navigation, the wait would pass for the wrong reason.
 */
const firstPageOf = (phone: Phone) => phone.page.locator('#launch').waitFor({ state: 'detached' })

test('the app opens also when the database is ready long before its other code is here', async () => {
  const phone = await openPhone(await startSystem())
  await firstPageOf(phone)
  const { page } = phone
  // It has to be added before the reload, because it must replace `Worker` before the page makes
  // one.
  await page.addInitScript(noteFirstWord)
  const code = /\/code\/start-.*\.js$/
  // The start code is held back until the worker has sent its first message, which forces the
  // order that the test is about.
  await page.route(code, async (route) => {
    await page.locator('html[data-worker-spoke]').waitFor()
    await route.continue()
  })
  // The wait for the request is set up together with the reload, so it cannot be missed. 'commit'
  // returns as soon as the navigation has taken hold, without waiting for the code that is held
  // back.
  await Promise.all([page.waitForRequest(code), page.reload({ waitUntil: 'commit' })])
  // Before that the new page may not even have its launch screen, which would pass for gone.
  await page.locator('html[data-worker-spoke]').waitFor()
  await firstPageOf(phone)
  // Code for later may still be on its way when the page closes.
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

/**
 * This is sent to the page as source text. Each worker made there leaves a mark on the root
 * element at its first message; later messages set the same mark again and change nothing.
 */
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

  // After its reload the other window has to ask again, as the first one is in use. Closing the
  // first then frees it without a press.
  await other.reload()
  await other.getByText('在这里继续').waitFor()
  await phone.page.close()
  await other.locator('.launch-notice').waitFor({ state: 'detached' })
})

test('after a break the phone goes on keeping files where it was', async () => {
  const folder = await copyOfApp()
  const last = join(folder, 'manifest.webmanifest')
  const text = await readFile(last, 'utf8')
  // With this file missing, the phone cannot finish keeping the app and stops part of the way, as
  // after a break.
  await removeServed(last)
  const system = await startSystem({ APP_DIR: folder })
  const phone = await openPhone(system)
  // `void` keeps the test from waiting for a promise that cannot be fulfilled while the file is
  // missing.
  await phone.page.evaluate('void phone.keepApp()')
  // Only the missing file and the page are left.
  await expect.poll(() => phone.page.evaluate(countKept)).toBe((await countFiles(folder)) - 2)

  await writeFile(last, text)
  // With the parcels gone, nothing can be fetched in them again. Keeping can only succeed from the
  // files already stored and the one just put back.
  await rm(join(folder, 'parcels'), { recursive: true })
  await system.restart()
  await phone.keepApp()
})

test('a version that comes only in part is never used, and costs the running one nothing', async () => {
  const folder = await copyOfApp()
  const system = await startSystem({ APP_DIR: folder })
  const phone = await openPhone(system)
  await phone.keepApp()
  // The caches of the running version are noted now, to be compared after the failed updates.
  const running = await phone.page.evaluate(() => caches.keys())

  const [page, worker] = [join(folder, 'index.html'), join(folder, 'service-worker.js')]
  const [oldPage, code] = [await readFile(page, 'utf8'), await readFile(worker, 'utf8')]
  const newPage = oldPage.replace('<title>', '<title>新')
  await writeServed(page, newPage)
  // In a replacement `$&` stands for the matched text, so version 1 turns `"version":"abc` into
  // `"version":"1abc`. The page's hash is exchanged as well, because the list has to fit the new
  // page.
  const newCode = (version: number) =>
    code.replace(hashOf(oldPage), hashOf(newPage)).replace('"version":"', `$&${version}`)
  for (const version of [1, 2, 3]) {
    // The list names a file that the server does not have, so this version can never be fetched
    // completely.
    await writeServed(worker, newCode(version).replace('"files":{', '$&"/missing.js":"",'))
    await system.restart()
    // The old title shows that the page still comes from the complete version, although the server
    // already has the new one.
    expect(await titleAfterUpdate(phone)).toBe('叶叶手记')
  }

  await writeServed(worker, newCode(4))
  await system.restart()
  expect(await titleAfterUpdate(phone)).toBe('新叶叶手记')
  // Exactly one cache has been added, whose name starts with 4. The running one is still there,
  // and versions 1 to 3 have left nothing behind.
  expect(await phone.page.evaluate(() => caches.keys())).toEqual([...running, expect.stringMatching(/^4/)])
})

test('a page that stays open gets its code, however many versions have come since', async () => {
  const folder = await copyOfApp()
  const system = await startSystem({ APP_DIR: folder })
  const phone = await openPhone(system)
  await phone.keepApp()
  const { page } = phone
  const worker = join(folder, 'service-worker.js')
  const code = await readFile(worker, 'utf8')
  // `entry` is the whole item of the file list with its comma, so that it can be cut out cleanly,
  // and `path` is the address in it.
  const [entry, path] = /"(\/code\/TextDialog-[^"]*\.js)":"[^"]*",/.exec(code)!
  await removeServed(join(folder, path!))
  for (const version of [1, 2]) {
    // Each new version no longer lists the dialog's code, and the server has lost the file, too.
    // Only what the phone kept for its open page can still supply it.
    await writeServed(worker, code.replace(entry, '').replace('"version":"', `$&${version}`))
    await system.restart()
    await page.evaluate(update)
  }
  // This rejects if the module cannot be loaded, so it needs no further check.
  await page.addScriptTag({ type: 'module', url: path! })
})

test('a page whose code the server no longer has leads to the new version, also when that starts with the same code', async () => {
  const folder = await copyOfApp()
  const system = await startSystem({ APP_DIR: folder })
  const phone = await openPhone(system)
  await firstPageOf(phone)
  const code = join(folder, 'code')
  // The start code stays, so the page still begins as before and fails only when it asks for a
  // later piece.
  for (const name of await readdir(code)) if (!name.startsWith('start-')) await rm(join(code, name))
  await system.restart()
  // The privacy page needs code that is gone, so its press has to lead to the offer to open again,
  // which is the last name in the list.
  for (const name of ['下一步', '下一步', '开始体验', '《隐私政策》', '重新打开']) await press(phone, name)
})

test('icons that a broken line has cost come back', async () => {
  const { page } = await openHome(await startSystem())
  const icons = /\.(svg|woff2)$/
  await page.route(icons, (route) => route.abort())
  await page.reload()
  const missing = () => page.evaluate(() => {
    // An image that is complete but has no natural width has failed to load; one still on its way
    // is not complete and does not count.
    const lost = [...document.images].filter(({ complete, naturalWidth }) => complete && !naturalWidth)
    return {
      font: [...document.fonts].some(({ status }) => status === 'error'),
      images: lost.length > 0,
      brokenSigns: lost.filter((image) => image.checkVisibility({ visibilityProperty: true })).length,
    }
  })
  // Images have to be lost and yet none of them visible, so that no broken sign is drawn while
  // they are missing.
  await expect.poll(missing).toEqual({ font: true, images: true, brokenSigns: 0 })
  // Nothing is reloaded after this, so the page itself has to fetch the icons and the font again.
  await page.unroute(icons)
  await expect.poll(missing).toEqual({ font: false, images: false, brokenSigns: 0 })
})

async function copyOfApp() {
  const folder = await mkdtemp(join(tmpdir(), 'app-'))
  // Removal is registered before the copying, so the folder goes even if the copy fails.
  onTestFinished(() => rm(folder, { recursive: true }))
  await cp(await builtApp(), folder, { recursive: true })
  return folder
}

/**
 * Counts the entries of the first cache only, and gives 0 while there is none yet, so it can be
 * polled from the start.
 */
async function countKept() {
  const [version] = await caches.keys()
  return version === undefined ? 0 : (await (await caches.open(version)).keys()).length
}

async function countFiles(folder: string) {
  const code = await readFile(join(folder, 'service-worker.js'), 'utf8')
  // The list is cut out of the worker's code up to the first closing brace, which works as long as
  // no name or hash contains one. `"files":{"/a.js":"x","/b.js":"y"}` gives 2.
  return Object.keys(JSON.parse(/"files":({.*?})/.exec(code)![1]!)).length
}

/**
 * The form has to be the same as in the worker's file list, since the hash is searched for there
 * as text.
 */
const hashOf = (text: string) => createHash('sha256').update(text).digest('base64')

/**
 * Packed copies have to go first, or the server could go on sending the old text from them.
 */
async function writeServed(path: string, text: string) {
  await removeServed(path)
  await writeFile(path, text)
}

async function removeServed(path: string) {
  // The empty ending is the file itself. `force` lets files pass that have no packed copy.
  for (const packed of ['', '.br', '.gz']) await rm(path + packed, { force: true })
}

/** Lets the phone fetch the version that the server has now, then opens the app again. */
async function titleAfterUpdate(phone: Phone) {
  await phone.page.evaluate(update)
  await phone.open()
  return phone.page.title()
}

/**
 * Waits until a newly found worker has either taken over or been given up. A failed installation
 * ends as 'redundant', so waiting for 'activated' alone would hang on a broken version. When
 * nothing new is installing, it returns at once.
 */
async function update() {
  const registration = await navigator.serviceWorker.ready
  await registration.update()
  const worker = registration.installing
  if (worker) await new Promise<void>((done) => worker.addEventListener('statechange', () => {
    if (/activated|redundant/.test(worker.state)) done()
  }))
}
