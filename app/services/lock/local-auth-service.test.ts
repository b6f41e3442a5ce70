/*
 * Tests the app lock by moving a manual clock and a simulated app lifecycle, then reading `view`,
 * which is both the state and what the user sees. Before each test user 7 logs in, biometrics
 * succeed and a fresh service starts listening. Lifecycle and login are shared by all tests, so
 * afterEach puts them back after disposing the service. A second service on the same store plays
 * the part of a restarted app.
 */
import { setImmediate } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { biometrics } from '#app/platform/biometrics.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { LocalAuthService } from './local-auth-service.ts'

/**
 * Compared as the joined text 0,1,2,5, so the order of the points counts.
 */
const pattern = [0, 1, 2, 5]
let clock: ManualClock
let lock: LocalAuthService

beforeEach(async () => {
  setClock((clock = new ManualClock('2024-03-05T08:00:00')))
  setLoginUserId(7)
  biometrics.standIn.set({ enrolled: ['fingerprint'], outcome: true, prompt: undefined })
  await openLocalStore()
  await openMirrors()
  lock = new LocalAuthService()
  lock.init()
})

afterEach(() => {
  lock.dispose()
  lifecycle.set('resumed')
  setLoginUserId(undefined)
})

/**
 * Pauses, waits and resumes; the final setImmediate lets an unlock by finger settle, since nobody
 * awaits the unlockScreen that the return starts.
 */
async function leaveFor(seconds: number) {
  lifecycle.set('paused')
  await clock.advance(seconds * 1000)
  lifecycle.set('resumed')
  await setImmediate()
}

test('the app asks again only after a longer absence than was allowed', async () => {
  await lock.setEnablePatternAuth(pattern)
  // The allowed absence is the larger of 500 ms and the delay, and the limit itself still passes:
  // 10 s at a delay of 10 stays open, 11 s locks.
  const cases = [
    { seconds: 0.4, delay: 0, view: undefined },
    { seconds: 0.6, delay: 0, view: 'patternUnlockView' },
    { seconds: 10, delay: 10, view: undefined },
    { seconds: 11, delay: 10, view: 'patternUnlockView' },
    { seconds: 60, delay: 10, setBack: 3600, view: 'patternUnlockView' },
    { seconds: 60, delay: 10, setBack: 55, view: 'patternUnlockView' },
  ]
  for (const { seconds, delay, setBack = 0, view } of cases) {
    await lock.setLockDelaySeconds(delay)
    lifecycle.set('inactive')
    await clock.advance(seconds * 1000)
    // By the wall clock 60 s less 55 would look like 5 s, below the delay of 10, and an hour back
    // would even be negative. The absence must still count as 60 s.
    clock.setBack(setBack * 1000)
    lifecycle.set('resumed')
    // With no finger enabled, unlockScreen reaches the pattern before any await, so the view can
    // be read at once.
    expect({ seconds, delay, view: lock.view }).toEqual({ seconds, delay, view })
    if (view) expect(await lock.isPatternCorrect(pattern)).toBe(true)
    // Goes past the 5 s after an unlock in which no absence locks, or the next case would start
    // within them.
    await clock.advance(6000)
  }
})

test('the content is covered while the user is away, but not while the app itself sent him', async () => {
  await lock.setEnableHideContent(true)
  lifecycle.set('inactive')
  expect(lock.view).toBeUndefined()
  await clock.advance(500)
  expect(lock.view).toBe('hideUI')
  lifecycle.set('resumed')
  expect(lock.view).toBeUndefined()

  // Two detours overlap, so the first unlock leaves one open and the pause still isn't an absence.
  // Only the second makes it one, and as the app is paused the cover comes at once.
  for (const _ of ['camera', 'place']) lock.lock()
  lifecycle.set('paused')
  lock.unlock()
  await clock.advance(60_000)
  expect(lock.view).toBeUndefined()
  lock.unlock()
  expect(lock.view).toBe('hideUI')
})

test('once locked, nothing but an unlock opens it', async () => {
  await lock.setEnablePatternAuth(pattern)
  await lock.setEnablePasswordAuth('小满')
  await leaveFor(60)
  expect(await lock.isPatternCorrect([5, 2, 1, 0])).toBe(false)
  await leaveFor(1)
  lock.lock()
  await leaveFor(1)
  lock.unlock()
  expect(lock.view).toBe('patternUnlockView')
  // Pattern, password, then the plain unlock view, from which the round begins anew.
  lock.giveUp()
  expect(lock.view).toBe('passwordUnlockView')
  lock.giveUp()
  expect(lock.view).toBe('localAuthUnlockView')
  await lock.unlockAgain()
  // unlockAgain had gone back to the pattern, so this moves on to the password.
  lock.giveUp()
  expect(await lock.isPasswordCorrect('小满')).toBe(true)
  expect(lock.view).toBeUndefined()
  await lock.setLockDelaySeconds(0)
  // A delay of 0 allows only 500 ms, yet 4 s passes because the unlock was less than 5 s ago.
  await leaveFor(4)
  expect(lock.view).toBeUndefined()
})

test('a finger opens it, and whoever is not recognised can try again', async () => {
  await lock.setEnableLocalAuth(true)
  await leaveFor(60)
  expect(lock.view).toBeUndefined()

  biometrics.standIn.set({ outcome: false })
  await leaveFor(60)
  await lock.unlockAgain()
  await lock.unlockAgain()
  expect(lock.view).toBe('localAuthUnlockView')
  biometrics.standIn.set({ outcome: true })
  await lock.unlockAgain()
  expect(lock.view).toBeUndefined()
})

test('whoever is never recognised gets in by logging in anew', async () => {
  await lock.setEnableLocalAuth(true)
  biometrics.standIn.set({ outcome: false })
  await leaveFor(60)
  const offers = []
  // The return has already failed once. Before the tenth press the count is 10, which is not above
  // the patience of 10; after it the count is 11 and the offer appears.
  for (let press = 1; press <= 10; press++) {
    offers.push(lock.showForgotPassword)
    await lock.unlockAgain()
  }
  expect([offers.includes(true), lock.showForgotPassword]).toEqual([false, true])
  await lock.forgetSecrets()
  expect([lock.view, lock.hasLock]).toEqual([undefined, false])
})

test('a start asks whatever the delay is; another account has its own lock', async () => {
  await lock.setEnablePasswordAuth('小满')
  const restarted = new LocalAuthService()
  restarted.init()
  expect(restarted.view).toBe('passwordUnlockView')
  setLoginUserId(8)
  eventBus.fire(new EventLogout())
  await clock.advance(1)
  expect([restarted.view, restarted.hasLock]).toEqual([undefined, false])
  // afterEach disposes only `lock`, so a second service has to be closed here.
  restarted.dispose()
})

test('who starts the app logged out is asked once, when he has logged in', async () => {
  await lock.setEnablePasswordAuth('小满')
  setLoginUserId(undefined)
  const restarted = new LocalAuthService()
  // Logged out, askAtStart returns before it notes that it has asked, which leaves the one
  // question for after the log-in.
  restarted.init()
  setLoginUserId(7)
  restarted.askAtStart()
  expect(restarted.view).toBe('passwordUnlockView')
  expect(await restarted.isPasswordCorrect('小满')).toBe(true)
  restarted.askAtStart()
  expect(restarted.view).toBeUndefined()
  restarted.dispose()
})

test('a secret is kept as a hash, and one that was kept as it is still opens', async () => {
  await lock.setEnablePasswordAuth('1234')
  expect(JSON.stringify(cacheNow('passwordAuth'))).not.toContain('1234')
  // Overwrites the hash with plain text, so 5678 opens and the earlier 1234 no longer does.
  await cacheSet('passwordAuth', '5678')
  expect([await lock.isPasswordCorrect('5678'), await lock.isPasswordCorrect('1234')]).toEqual([true, false])
})
