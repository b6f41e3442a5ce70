/*
 * Checks that settings belong to the logged-in user and that defaults hold until something is
 * stored. Both tests open the local store and the mirrors before a user logs in and his settings
 * are used.
 */
import { expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { haptics } from '#app/platform/haptics.ts'
import { permissions } from '#app/platform/permissions.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { userSettings } from './user-settings.ts'

test('each user finds his own choices; who never chose is located if the phone tells its place', async () => {
  await openLocalStore()
  await openMirrors()
  setLoginUserId(7)
  Object.assign(userSettings, { isZenMode: true, isAllowAppUseMicrophone: false, locationEnabled: false })
  setLoginUserId(8)
  permissions.standIn.set({ known: { location: 'granted' } })
  // User 8 has stored nothing, so locationEnabled falls back to the permission: it is true only
  // because the location was found to be 'granted'.
  await permissions.status('location')
  expect(userSettings).toMatchObject({ isZenMode: false, isAllowAppUseMicrophone: true, locationEnabled: true })
  setLoginUserId(7)
  expect(userSettings).toMatchObject({ isZenMode: true, isAllowAppUseMicrophone: false, locationEnabled: false })
})

test('the phone vibrates under the finger until its user switches that off', async () => {
  const vibrate = vi.fn()
  vi.stubGlobal('navigator', { vibrate })
  await openLocalStore()
  await openMirrors()
  setLoginUserId(7)
  haptics.light()
  // The assignment isn't awaited, so the choice has to hold at once: the first touch vibrates by
  // default, the second no longer.
  userSettings.isHapticFeedback = false
  haptics.light()
  expect(vibrate).toHaveBeenCalledOnce()
})
