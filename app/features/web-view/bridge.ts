import { generateUniqueId2 } from '#app/base/ids.ts'
import { toMap, toText, writeJson } from '#app/base/json.ts'

type HearVersion = (version: string) => void

interface BridgedPage extends Window {
  console: Console
  TindraApp?: { postMessage(text: string): void }
  TindraCallback?: (result: string, id: string) => void
  tindraApp?: { closeWebView(): void; getAppVersion(callback: HearVersion): void }
}

interface App {
  close(): void
  version(): string
}

/** Lets a page inside the app close itself and ask for the app's version. It holds until the page is left. */
export function installBridge(window: Window, app: App) {
  const page = window as BridgedPage
  const waiting = new Map<string, HearVersion>()
  const post = (message: object) => page.TindraApp!.postMessage(writeJson(message))
  page.TindraApp = { postMessage: (text) => answer(page, text, app) }
  page.TindraCallback = (result, id) => {
    const callback = waiting.get(id)
    waiting.delete(id)
    if (typeof callback === 'function') callback(result)
  }
  page.tindraApp = {
    closeWebView: () => post({ method: 'closeWebView' }),
    getAppVersion(callback) {
      const callbackId = `cb_${generateUniqueId2().toString(36).padStart(9, '0')}`
      waiting.set(callbackId, callback)
      post({ method: 'getAppVersion', callbackId })
    },
  }
  page.console.info('Tindra App Bridge 已初始化')
}

/** What isn't understood is no message for the app. */
function answer(page: BridgedPage, text: string, app: App) {
  const { method, callbackId } = toMap(text) ?? {}
  if (method === 'closeWebView') app.close()
  if (method === 'getAppVersion') page.TindraCallback?.(app.version(), toText(callbackId) ?? '')
}
