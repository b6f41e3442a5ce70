import type { Cancel } from '#app/base/lifetime.ts'
import { lifecycle, type LifecycleState } from './lifecycle.ts'

let cancel: Cancel | undefined

export const taskSwitcher = {
  /** Shows an empty page in the task switcher: it covers the app at once when the app leaves the front. */
  hideContent(isHidden: boolean) {
    cancel?.()
    cancel = isHidden ? lifecycle.onChange(cover) : undefined
    cover(isHidden ? lifecycle.value : 'resumed')
  },
}

function cover(state: LifecycleState) {
  document.documentElement.style.visibility = state === 'resumed' ? '' : 'hidden'
}
