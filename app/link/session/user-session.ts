import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { eventBus } from '#app/base/events.ts'
import type { JsonMap } from '#app/base/json.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { addUserId, setLoginUserId } from '#app/base/login.ts'
import { isMainThread } from '#app/base/thread.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { DbAccounts } from '#app/data/record/db-accounts.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { dbUserGetByUserId, updateUser } from '#app/data/user/save-user.ts'
import { device } from '#app/platform/device.ts'
import { permissions } from '#app/platform/permissions.ts'
import { preferences } from '#app/platform/preferences.ts'
import { protectedStorage } from '#app/platform/protected-storage.ts'
import { observe } from '#app/store/row.ts'
import { notices } from '../notices.ts'
import { provideSession } from '../compute/session-copy.ts'
import type { VersionUpgradeModel } from './app-upgrade.ts'
import { loadClientKeys, type ClientKeys } from './client-keys.ts'
import { storedNames } from './stored-names.ts'

export const ThemeMode = { system: 'system', light: 'light', dark: 'dark' } as const
export type ThemeMode = EnumOf<typeof ThemeMode>

/** The server's key is no longer the one that this phone holds. */
export class EventServerKeyLost {}

/** Who uses this phone, and what the server link needs to speak for them. Each thread has one. */
export class UserSession {
  uuid = ''
  appVersion = ''
  platform = ''
  xAppTimezoneName = ''
  /** This phone's number on the server; 0 until the first contact. */
  deviceId = 0
  jpushId = ''
  installTime?: WallTime
  sessionId?: string
  userId = 0
  userInfo?: DbUser
  publicKey?: string
  privateKey?: string
  serverPublicKey?: string
  notificationPermission?: boolean
  /** The socket is connected. */
  networkStatus = false
  /** The server has answered this run's first call. */
  boostrupComplated = false
  /** The guide of the record page is still to be shown. */
  isShowGuid = true
  /** The push registration that the server has of this phone. */
  serverPushId?: string
  hasNewVersion = false
  versionUpgradeModel?: VersionUpgradeModel
  private theme: ThemeMode = ThemeMode.system
  private loadingKeys?: Promise<void>
  private hearers = new Set<() => void>()
  private static current?: UserSession

  static get instance() {
    return (this.current ??= new UserSession())
  }

  private constructor() {
    return observe(this)
  }

  get isLogin() {
    return Boolean(this.sessionId) && this.userId !== 0
  }

  get themeMode() {
    return this.theme
  }

  set themeMode(mode) {
    this.theme = mode
    void preferences.set(storedNames.theme, mode)
  }

  /** Whatever workers copy is changed here, so that theirs follow. */
  set(changes: Partial<UserSession>) {
    Object.assign(this, changes)
    setLoginUserId(this.isLogin ? this.userId : undefined)
    for (const hear of [...this.hearers]) hear()
  }

  onChange(hear: () => void): Cancel {
    this.hearers.add(hear)
    return () => this.hearers.delete(hear)
  }

  /** Reads what this phone has stored; the database must be open. */
  async load() {
    await preferences.open()
    const { appVersion, buildNumber, platform } = device
    this.set({ platform, appVersion: `${appVersion}+${buildNumber}`, xAppTimezoneName: device.timeZoneName() })
    this.theme = toEnum(preferences.text(storedNames.theme), ThemeMode) ?? ThemeMode.system
    this.uuid = preferences.text(storedNames.uuid) || device.newUuid()
    this.deviceId = preferences.number(storedNames.deviceId) ?? 0
    this.serverPublicKey = preferences.text(storedNames.serverPublicKey)
    await preferences.set(storedNames.uuid, this.uuid)
    void this.withKeys().catch((error) => debugLog('No keys could be made', { error, tag: 'UserSession' }))
    await this.loadInstallTime()
    await this.loadUser()
    void this.loadNotificationPermission()
  }

  /** The session once its own keys are there; the first start makes them. */
  async withKeys(): Promise<UserSession & ClientKeys> {
    if (!this.privateKey && isMainThread()) await (this.loadingKeys ??= this.loadKeys())
    return this as UserSession & ClientKeys
  }

  async login(sessionId: string, user: DbUser) {
    if (this.isLogin && sessionId === this.sessionId && user.userId === this.userId) return
    if (!user.userId) return this.logout({ isGoLoginPage: false })
    const userInfo = await updateUser(user)
    await protectedStorage.write(storedNames.sessionId, sessionId)
    await preferences.set(storedNames.userId, user.userId)
    this.set({ sessionId, userInfo, userId: user.userId })
    this.loadGuide()
    void DbAccounts.of({ userId: user.userId }).save()
    eventBus.fire(new EventLogin())
  }

  async updateUserInfo(user: DbUser) {
    this.set({ userInfo: await updateUser(user) })
  }

  async logout({ isGoLoginPage = true } = {}) {
    const forgotten = this.forgetLogin()
    this.set({ sessionId: undefined, userInfo: undefined, userId: 0, isShowGuid: true })
    eventBus.fire(new EventLogout())
    if (isGoLoginPage) notices().openLoginHome()
    await forgotten
  }

  /** The server has given the same user a new session. */
  async renewSession(from: string | undefined, sessionId: string) {
    if (!from || this.sessionId !== from) return
    this.set({ sessionId })
    await protectedStorage.write(storedNames.sessionId, sessionId)
  }

  async setServerPublicKey(serverPublicKey: string) {
    this.set({ serverPublicKey })
    await preferences.set(storedNames.serverPublicKey, serverPublicKey)
  }

  /** Only the key that failed goes: a newer one may have come meanwhile. */
  async clearServerPublicKey(failed: string | undefined) {
    if (this.serverPublicKey !== failed) return
    this.set({ serverPublicKey: undefined, boostrupComplated: false })
    eventBus.fire(new EventServerKeyLost())
    await preferences.remove(storedNames.serverPublicKey)
  }

  async setDeviceId(deviceId: number) {
    this.set({ deviceId })
    await preferences.set(storedNames.deviceId, deviceId)
  }

  /** The guide was shown. It stays until that is stored: whoever closes the app at once would see it again. */
  async setGuid() {
    try {
      await preferences.set(addUserId(storedNames.guide), false)
    } finally {
      this.isShowGuid = false
    }
  }

  /** His answer to the question whether the phone may ring. */
  async setNotificationPermission(isWanted: boolean) {
    this.notificationPermission = isWanted
    await preferences.set(storedNames.notificationPermission, isWanted)
  }

  /** What a worker gets of it: in memory only, never stored or logged. */
  toJson(): JsonMap {
    const { appVersion, deviceId, jpushId, sessionId, boostrupComplated, platform, uuid, xAppTimezoneName } = this
    const { serverPublicKey, privateKey, publicKey, userId, networkStatus, notificationPermission } = this
    return {
      ...{ appVersion, deviceId, jpushId, sessionId, boostrupComplated, platform, uuid, xAppTimezoneName },
      ...{ serverPublicKey, privateKey, publicKey, userId, networkStatus, notificationPermission },
      userInfo: this.userInfo?.toJson(),
    }
  }

  fromJson({ userInfo, ...copy }: JsonMap) {
    const missing = { sessionId: undefined, serverPublicKey: undefined, notificationPermission: undefined }
    this.set({ ...missing, ...copy, userInfo: userInfo ? DbUser.fromJson(userInfo as JsonMap) : undefined })
  }

  private async loadKeys() {
    try {
      this.set(await loadClientKeys())
    } finally {
      this.loadingKeys = undefined
    }
  }

  private async loadInstallTime() {
    this.installTime = parseTime(preferences.text(storedNames.installTime)) ?? now()
    await preferences.set(storedNames.installTime, this.installTime)
  }

  private async loadUser() {
    const userId = preferences.number(storedNames.userId)
    const sessionId = await protectedStorage.read(storedNames.sessionId)
    if (!userId || !sessionId) return this.forgetLogin()
    // The row may be lost with a part of the file. The server sends it again.
    const userInfo = (await dbUserGetByUserId(userId)) ?? DbUser.of({ userId })
    this.set({ userId, userInfo, sessionId })
    this.loadGuide()
  }

  private async forgetLogin() {
    await Promise.all([protectedStorage.remove(storedNames.sessionId), preferences.remove(storedNames.userId)])
  }

  private loadGuide() {
    this.isShowGuid = preferences.flag(addUserId(storedNames.guide)) ?? true
  }

  /** What the user once allowed may be forbidden in the system's settings by now. */
  private async loadNotificationPermission() {
    const isAllowed = preferences.flag(storedNames.notificationPermission)
    const isForbidden = isAllowed && (await permissions.status('notifications')) !== 'granted'
    this.set({ notificationPermission: isForbidden ? undefined : isAllowed })
  }
}

provideSession({
  snapshot: () => UserSession.instance.toJson(),
  restore: (copy) => UserSession.instance.fromJson(copy),
})
