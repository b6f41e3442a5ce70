/*
 * Opens one tab, registers a recording as the sound that plays, and checks that changing to
 * another tab pauses it exactly once.
 */
import { expect, test, vi } from 'vitest'
import { definePage } from '#app/kit/navigation/page.ts'
import { replaceAll, setRoutes } from '#app/kit/navigation/routes.ts'
import { soundAlone } from '#app/platform/player.ts'
import { showTab } from './tabs.ts'

test('a recording stops when another tab comes before it', async () => {
  const page = async () => definePage({ name: '', view: async () => ({ default: {} }) })
  const tab = { page, outlet: '/home' }
  setRoutes({ '/home': { page }, '/home/big-event': tab, '/home/profile': tab }, () => '/home/big-event')
  replaceAll('/home/big-event')
  const recording = { pause: vi.fn() }
  soundAlone(recording as unknown as HTMLMediaElement)
  // The profile tab isn't open yet, so `showTab` opens it by its name; the pause comes before that
  // choice.
  await showTab('/home/profile')
  expect(recording.pause).toHaveBeenCalledOnce()
})
