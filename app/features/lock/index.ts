export { openLock } from './open-lock.ts'
export {
  onSetEnableLocalAuth,
  onShowLockDelaySecondsDialog,
  onShowResetPasswordDialog,
  onShowResetPatternDialog,
} from './set-up.ts'
