import { appPackage } from '#app/base/environment.ts'
import { writeJson } from '#app/base/json.ts'
import { headers, paths } from '#protocol/names.ts'
import { BaseProvider, type CallOptions } from './base-provider.ts'

export type StaticResources = 'childrenFoodTags' | 'countdownDays'

interface ToJson {
  toJson(): unknown
}

/** Only a logged-in user may look up others. */
const asNobody = { isLoadUsers: false }

/** Calls about accounts, calendars, the catalogue and the sync of tables. */
export class UserProvider extends BaseProvider {
  static readonly instance = new UserProvider()

  login(mobile: string, password: string) {
    return this.postForMessage(paths.login, { mobile, password }, asNobody)
  }

  loginForPhone(phone: string, smsCode: string) {
    return this.postForMessage(paths.smsLogin, { phone, sms_code: smsCode }, asNobody)
  }

  sendPhoneSms(phone: string) {
    return this.postForMessage(paths.sendSms, { phone })
  }

  changePasswd(phone: string, passwd: string, smsCode: string) {
    return this.postForMessage(paths.changePassword, { phone, passwd, sms_code: smsCode })
  }

  loginForWechat(code: string) {
    return this.postForMessage(paths.wechatLogin + appPackage, { code }, asNobody)
  }

  /** Waits up to a minute for a scan. The code may no longer be shown when its answer comes. */
  qrLoginDesktop(qrCode: string) {
    return this.postForMessage(paths.qrLogin, { qr_code: qrCode }, { timeout: 60_000, isQuiet: true, ...asNobody })
  }

  qrLoginInMobile(qrCode: string, confirm = '') {
    return this.postForMessage(paths.qrLoginMobile, { qr_code: qrCode, confirm })
  }

  /** An empty text leaves what there is. */
  changeProfile(avatar: string, userName: string, options?: Pick<CallOptions, 'isBackground'>) {
    return this.postForMessage(paths.changeProfile, { avatar, user_name: userName }, options)
  }

  deleteAccount(userId: number) {
    return this.postForMessage(paths.deleteAccount, { user_id: String(userId) })
  }

  updateJpushId(pushId: string) {
    return this.postForMessage(paths.updateDeviceId, { jpush_id: pushId }, { isBackground: true })
  }

  getPublicFace() {
    return this.getPublicRequest(paths.headFace)
  }

  userAgreement() {
    return this.getPublicRequest(paths.userAgreement)
  }

  /** Only its members get it without the code. Whoever asks says himself what was wrong. */
  getCalendarById(calendarId: number, inviteCode = '') {
    const parameters = { calendar_id: String(calendarId), invite_code: inviteCode }
    return this.postForMessage(paths.calendarGet, parameters, { isQuiet: true })
  }

  /** The code is the calendar's server id, "-" and its digits. */
  joinCalendar(inviteCode: string) {
    return this.postForMessage(paths.calendarJoin, { invite_code: inviteCode })
  }

  /** Whoever asks says himself what was wrong. */
  createCalendar(calendar: ToJson, appsUser: ToJson) {
    const parameters = { calendar: writeJson(calendar.toJson()), apps_user: writeJson(appsUser.toJson()) }
    return this.postForMessage(paths.calendarCreate, parameters, { isQuiet: true })
  }

  getApps(lastUpdateTime: string, options?: Pick<CallOptions, 'uploadProgress' | 'isBackground'>) {
    return this.postForMessage(paths.appsList, { app_all_last_update_time: lastUpdateTime }, options)
  }

  downloadAllFixedTags(version: number) {
    return this.postForMessage(paths.allCategories, { version: String(version) })
  }

  getTagDetail(tag: ToJson) {
    return this.postForMessage(paths.calendarTag, { tag: writeJson(tag.toJson()) })
  }

  /** A page does without them. */
  getStaticResources(name: StaticResources) {
    return this.postForMessage(paths.staticResources + name, {}, { isBackground: true })
  }

  /** A conversation does without it. */
  getBotProfile(botProfileId: number) {
    return this.postForMessage(paths.botProfile, { bot_profile_id: String(botProfileId) }, { isBackground: true })
  }

  syncDb(batches: unknown[]) {
    return this.postForMessage(paths.sync, { data: writeJson(batches) }, { isBackground: true })
  }

  /** The positions are the last ids by table. */
  syncIncrementalDb(lastUpdateTime: string, positions: Record<string, number | null>) {
    const parameters = { last_update_time: lastUpdateTime, param: writeJson(positions) }
    return this.postForMessage(paths.syncIncremental, parameters, {
      headers: { [headers.continueIncrement]: '1' },
      isBackground: true,
    })
  }

  /** Answers which of these rows the server lacks, or has in an earlier version. */
  syncLost(versions: unknown[]) {
    return this.postForMessage(paths.syncLost, { versions: writeJson(versions) }, { isBackground: true })
  }

  /** Answers when there is news, or after a minute without. */
  waitNewMessage() {
    return this.postForMessage(paths.wait, {}, { timeout: 60_000, isBackground: true })
  }
}
