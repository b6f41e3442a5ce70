export { openLock } from './open-lock.ts'
export {
  onSetEnableLocalAuth,
  onSetEnablePasswordAuth,
  onSetEnablePatternAuth,
  onShowLockDelaySecondsDialog,
} from './set-up.ts'
