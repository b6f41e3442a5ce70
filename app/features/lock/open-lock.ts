import { watch } from 'vue'
import { insertOverlay } from '#app/kit/overlay/layer.ts'
import { pauseSound } from '#app/platform/player.ts'
import { taskSwitcher } from '#app/platform/task-switcher.ts'
import { LocalAuthService } from '#app/services/lock/local-auth-service.ts'
import LockScreen from './LockScreen.vue'

let uncover = () => {}

/** From now on strangers see the lock instead of the app; the first page comes after it. */
export function openLock() {
  const lock = LocalAuthService.instance
  watch(() => lock.view !== undefined, cover, { flush: 'sync' })
  lock.init()
}

function cover(isCovered: boolean) {
  uncover()
  if (isCovered) {
    uncover = insertOverlay(LockScreen, { isCover: true, isModal: true }).remove
    pauseSound()
  }
  taskSwitcher.hideContent(isCovered)
}
