import { cacheDel, cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { hashSecret } from './secret-hash.ts'

export const LocalAuthKey = {
  localAuth: 'localAuth',
  patternAuth: 'patternAuth',
  hideContent: 'hideContent',
  passwordAuth: 'passwordAuth',
  delaySeconds: 'delaySeconds',
} as const

/** The lock as the user who is logged in has set it; without a user it is off. */
export class LockSettings {
  get isEnableLocalAuth() {
    return cacheNow(LocalAuthKey.localAuth) === true
  }

  get isEnablePatternAuth() {
    return cacheNow(LocalAuthKey.patternAuth) !== undefined
  }

  get isEnablePasswordAuth() {
    return cacheNow(LocalAuthKey.passwordAuth) !== undefined
  }

  get hasLock() {
    return this.isEnableLocalAuth || this.isEnablePatternAuth || this.isEnablePasswordAuth
  }

  /** A lock always hides what it protects. */
  get isEnableHideContent() {
    return this.hasLock || cacheNow(LocalAuthKey.hideContent) === true
  }

  get delaySeconds() {
    return cacheNow<number>(LocalAuthKey.delaySeconds) ?? 10
  }

  setEnableLocalAuth(isOn: boolean) {
    return cacheSet(LocalAuthKey.localAuth, isOn)
  }

  /** The points in the order of drawing; without them there is no pattern any more. */
  setEnablePatternAuth(points?: number[]) {
    return keep(LocalAuthKey.patternAuth, points?.join())
  }

  /** Without a password there is none any more. */
  setEnablePasswordAuth(password?: string) {
    return keep(LocalAuthKey.passwordAuth, password)
  }

  setEnableHideContent(isOn: boolean) {
    return cacheSet(LocalAuthKey.hideContent, isOn)
  }

  setLockDelaySeconds(seconds: number) {
    return cacheSet(LocalAuthKey.delaySeconds, seconds)
  }
}

const keep = async (key: string, secret?: string) =>
  secret === undefined ? cacheDel(key) : cacheSet(key, await hashSecret(secret))
