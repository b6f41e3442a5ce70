import { systemBack } from './back.ts'
import { observeNavigation } from './entry.ts'

/** Leads the back button of the phone, or of the browser, to the pages. */
export const followBackButton = () => ('androidBridge' in globalThis ? followPhone() : followBrowser())

async function followPhone() {
  const { App } = await import('@capacitor/app')
  App.addListener('backButton', async () => (await systemBack()) || App.minimizeApp())
}

/**
 * One entry of the history stands guard in front of the door. Going back from it asks the pages;
 * when they had somewhere to go, the way forward leads to the guard again.
 */
function followBrowser() {
  if (history.state !== 'guard') history.replaceState('door', '')
  raiseGuard()
  observeNavigation({ didPush: raiseGuard })
  window.addEventListener('popstate', async ({ state }) => {
    if (state === 'door') history.go((await systemBack()) ? 1 : -1)
  })
}

/** Where there was nothing to leave to, the app is still there, without its guard. */
function raiseGuard() {
  if (history.state === 'door') history.pushState('guard', '')
}
