// Rows made from here on redraw the page.
import './reactive-rows.ts'
import { createApp } from 'vue'
import { debugLog } from '#app/base/log.ts'
import { isStorageError } from '#app/base/storage-error.ts'
import AppRoot from '#app/kit/AppRoot.vue'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { followBackButton } from '#app/kit/navigation/back-button.ts'
import { goToStart } from '#app/kit/navigation/routes.ts'
import { holdAppFiles, keepAppFiles } from '#app/platform/app-files.ts'
import { showLaunchNotice, startAgain } from './launch-notice.ts'
import { openRoutes } from './routes.ts'
import { steps, stepsAfterwards } from './steps.ts'
import './launch-notice.css'

/** Brings the app up; the launch screen stays until the first page is painted. */
export async function start() {
  noteErrors()
  holdAppFiles()
  try {
    for (const step of steps) await step()
    await showFirstPage()
    document.querySelector('#launch')?.remove()
    for (const step of stepsAfterwards) step()
  } catch (error) {
    debugLog('The app could not start', { error, tag: 'start' })
    showLaunchNotice(`没能打开：${error instanceof Error ? error.message : error}`, startAgain)
  }
  // Only now: it would hold up the first page. A version that can't start may be mended by the next one.
  void keepAppFiles()
}

async function showFirstPage() {
  openRoutes()
  const first = goToStart()
  createApp(AppRoot).mount('#app')
  followBackButton()
  await first?.shown
}

/** Said when a list draws further rows while it measures others. The next frame measures them. */
const unmeasured = 'ResizeObserver loop completed with undelivered notifications.'

function noteErrors() {
  window.addEventListener('error', ({ error, message }) => message === unmeasured || note(error ?? message))
  window.addEventListener('unhandledrejection', ({ reason }) => {
    note(reason)
    if (isStorageError(reason)) snackbar('错误', reason.message)
  })
}

const note = (error: unknown) => debugLog(`Error: ${error}`, { error, tag: 'start' })
