import { clock, stopwatch } from '#app/base/clock.ts'
import type { EnumOf } from '#app/base/enums.ts'
import { eventBus } from '#app/base/events.ts'
import { Lifetime, type Cancel } from '#app/base/lifetime.ts'
import { isLogin } from '#app/base/login.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import type { BiometricFault } from '#app/platform/biometrics.ts'
import { lifecycle, type LifecycleState } from '#app/platform/lifecycle.ts'
import { cacheNow } from '#app/store/db-cache.ts'
import { observe } from '#app/store/row.ts'
import { LocalAuthKey, LockSettings } from './lock-settings.ts'
import { isCheckLocalAuth, learnOwner, recogniseOwner } from './recognise-owner.ts'
import { isSecret } from './secret-hash.ts'

/** What can lie over the app: a mere cover, or a way to unlock it. */
export const LocalAuthViewStyle = {
  hideUI: 'hideUI',
  localAuthUnlockView: 'localAuthUnlockView',
  patternUnlockView: 'patternUnlockView',
  passwordUnlockView: 'passwordUnlockView',
} as const
export type LocalAuthViewStyle = EnumOf<typeof LocalAuthViewStyle>

const glance = 500
const unlockLasts = 5000
const patience = 10

/**
 * Open, covered while the user is away, or locked: then only a successful unlock opens it again.
 * `view` is the state, and what the user sees of it.
 */
export class LocalAuthService extends LockSettings {
  view?: LocalAuthViewStyle
  /** Why the phone couldn't ask for a face or finger. */
  fault?: BiometricFault
  readonly isCheckLocalAuth = isCheckLocalAuth
  readonly learnOwner = learnOwner
  private wrongSecrets = 0
  private unrecognised = 0
  private detours = 0
  private isAsking = false
  private hasAskedAtStart = false
  private untried: LocalAuthViewStyle[] = []
  private sinceLeft?: () => number
  private sinceUnlock?: () => number
  private hideTimer?: Cancel
  private readonly lifetime = new Lifetime()
  private static current?: LocalAuthService

  static get instance() {
    return (this.current ??= new LocalAuthService())
  }

  constructor() {
    super()
    return observe(this)
  }

  init() {
    for (const event of [EventLogin, EventLogout]) this.lifetime.own(eventBus.on(event, () => this.reset()))
    this.lifetime.own(lifecycle.onChange((state) => this.didChangeAppLifecycleState(state)))
    this.askAtStart()
  }

  /**
   * Each run asks once, before it first shows the pages of a user, whatever the delay is: ending the app is no way
   * around the lock, and neither is a log-in.
   */
  askAtStart() {
    if (this.hasAskedAtStart || !isLogin()) return
    this.hasAskedAtStart = true
    if (this.hasLock) void this.unlockScreen()
  }

  dispose() {
    this.reset()
    this.lifetime.close()
  }

  get isLocked() {
    return this.view !== undefined && this.view !== LocalAuthViewStyle.hideUI
  }

  /** Every way that is set has failed too often. */
  get showForgotPassword() {
    const isOwnerUnknown = !this.isEnableLocalAuth || this.unrecognised > patience
    return isOwnerUnknown && (!this.enteredWays().length || this.wrongSecrets > patience)
  }

  /** Called before the app itself sends the user elsewhere, as to the camera: it isn't left then. */
  lock() {
    this.detours++
    this.holdSocket()
  }

  /** Called once for each `lock`, when the user is back. */
  unlock() {
    this.detours--
    this.holdSocket()
    this.didChangeAppLifecycleState(lifecycle.value)
  }

  didChangeAppLifecycleState(state: LifecycleState) {
    if (!isLogin() || this.isLocked) return
    if (state === 'resumed') this.comeBack()
    else if (!this.detours) this.leave(state)
  }

  /** Asks for the owner's face or finger first, then for what else he has set. */
  async unlockScreen() {
    this.untried = this.enteredWays()
    this.view = LocalAuthViewStyle.localAuthUnlockView
    if (this.isEnableLocalAuth) await this.unLockLocalAuth()
    if (!this.isEnableLocalAuth || this.fault) this.giveUp()
  }

  /** "解锁" was pressed: whoever isn't recognised this time either goes on to the next way. */
  async unlockAgain() {
    if (this.isAsking) return
    if (this.isEnableLocalAuth) await this.unLockLocalAuth()
    this.giveUp()
  }

  /** Goes on to the next way that is set; after the last one "解锁" begins anew. */
  giveUp() {
    if (!this.isLocked) return
    const next = this.untried.shift()
    this.view = next ?? LocalAuthViewStyle.localAuthUnlockView
    if (!next) this.untried = this.enteredWays()
  }

  isPatternCorrect(points: number[]) {
    return this.isCorrect(LocalAuthKey.patternAuth, points.join())
  }

  isPasswordCorrect(password: string) {
    return this.isCorrect(LocalAuthKey.passwordAuth, password)
  }

  /** Whoever logs in anew has shown who he is, and sets a new lock. */
  async forgetSecrets() {
    await Promise.all([this.setEnableLocalAuth(false), this.setEnablePatternAuth(), this.setEnablePasswordAuth()])
    await UserSession.instance.logout()
  }

  private holdSocket() {
    WebSocketController.businessInstance.isHeld = this.detours > 0
  }

  private leave(state: LifecycleState) {
    this.sinceLeft ??= stopwatch()
    // The task switcher takes its picture now; at a mere glance elsewhere nothing flickers.
    if (state !== 'inactive') this.hide()
    else this.hideTimer ??= clock.after(glance, () => this.hide())
  }

  private hide() {
    if (this.isEnableHideContent && !this.detours) this.view = LocalAuthViewStyle.hideUI
  }

  private comeBack() {
    const isDue = this.sinceLeft !== undefined && this.hasLock && this.isAwayTooLong()
    this.endAbsence()
    if (isDue) void this.unlockScreen()
    else this.view = undefined
  }

  /** Timers sleep with the phone, so the time itself tells. */
  private isAwayTooLong() {
    const allowed = Math.max(glance, this.delaySeconds * 1000)
    return !isWithin(this.sinceLeft, allowed) && !isWithin(this.sinceUnlock, unlockLasts)
  }

  private endAbsence() {
    this.hideTimer?.()
    this.hideTimer = undefined
    this.sinceLeft = undefined
  }

  private async unLockLocalAuth() {
    this.isAsking = true
    try {
      const answer = await recogniseOwner()
      this.fault = typeof answer === 'string' ? answer : undefined
      if (answer === true) this.open()
      else this.unrecognised++
    } finally {
      this.isAsking = false
    }
  }

  private async isCorrect(key: string, entered: string) {
    const isCorrect = await isSecret(entered, cacheNow(key))
    if (isCorrect) this.open()
    else this.wrongSecrets++
    return isCorrect
  }

  private enteredWays() {
    const { patternUnlockView, passwordUnlockView } = LocalAuthViewStyle
    return [
      ...(this.isEnablePatternAuth ? [patternUnlockView] : []),
      ...(this.isEnablePasswordAuth ? [passwordUnlockView] : []),
    ]
  }

  private open() {
    if (!this.isLocked) return
    this.reset()
    this.sinceUnlock = stopwatch()
    this.didChangeAppLifecycleState(lifecycle.value)
  }

  private reset() {
    this.endAbsence()
    Object.assign(this, { view: undefined, fault: undefined, sinceUnlock: undefined, wrongSecrets: 0, unrecognised: 0 })
  }
}

const isWithin = (since: (() => number) | undefined, milliseconds: number) =>
  since !== undefined && since() <= milliseconds
