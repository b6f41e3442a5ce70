/*
 * Logs this device in once a phone has scanned and confirmed the code on display. `resetScan`
 * makes a code and starts `loadData`, which asks the server, hands the answer to `take`, and asks
 * again after a time-out or a scan. A confirmation leads through `logIn` to the session and the
 * next page. `qrCode` ties it together: an answer or error that belongs to another code is
 * dropped.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { toInteger, toMap, type JsonMap } from '#app/base/json.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tellFailure } from '#app/kit/feedback/try-call.ts'
import { goToStart, toNamed } from '#app/kit/navigation/routes.ts'
import { isTimeout } from '#app/link/http/transport.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { loginResponse } from '#app/services/calendars/login-calendars.ts'

export const QrStatus = { expired: -1, shown: 0, scanned: 1, cancelled: 2, confirmed: 3 } as const

/** The server keeps each request for a minute. */
const mostRequests = 3

/** Shows a code, and asks the server what a phone makes of it. Only the code that is shown now counts. */
export class QrloginController extends BaseController {
  qrCode = ''
  status: number = QrStatus.shown
  scanUser?: DbUser
  private requestCount = 0

  override onInit() {
    this.resetScan()
  }

  override onClose() {
    // Requests still under way no longer match the code, so their answers are ignored and none
    // follows them.
    this.qrCode = ''
  }

  resetScan() {
    this.qrCode = `qr_login-${generateUniqueId2()}`
    this.status = QrStatus.shown
    this.scanUser = undefined
    this.requestCount = 0
    void this.loadData(this.qrCode)
  }

  private async loadData(code: string): Promise<void> {
    // Time-outs and scans draw on the same count: after two time-outs and a scan on the third
    // request, the code expires.
    if (this.requestCount === mostRequests) return this.expire()
    this.requestCount++
    try {
      const payload = (await (await UserProvider.instance.qrLoginDesktop(code)).responseMessage()) as JsonMap
      // Awaited so that a failing log-in inside `take` reaches the catch below and expires the
      // code.
      if (code === this.qrCode) await this.take(payload)
    } catch (error) {
      if (code !== this.qrCode) return
      if (isTimeout(error)) return this.loadData(code)
      this.expire()
      tellFailure(error)
    }
  }

  private expire() {
    this.status = QrStatus.expired
  }

  private async take({ qr_login, app_user_info, session_id }: JsonMap) {
    const login = toMap(qr_login) ?? {}
    const status = toInteger(login.status) ?? QrStatus.shown
    if (status === QrStatus.scanned) {
      this.scanUser = DbUser.fromJson(app_user_info as JsonMap)
      this.status = status
      return this.loadData(this.qrCode)
    }
    // Any status but a scan ends the asking. `confirmed` is shown only after the log-in has
    // succeeded, for an error leaves before the next line.
    if (status === QrStatus.confirmed) await this.logIn(login, String(session_id))
    this.status = status
  }

  private async logIn(login: JsonMap, sessionId: string) {
    // A confirmation counts only after a scan has been answered, even if it brings a user of its
    // own.
    if (!this.scanUser) throw new Error('登录没有完成，请重新扫描')
    // Before he has allowed it, the server tells only what anyone may know of him.
    const whole = toMap(login.app_user_info)
    const user = whole ? DbUser.fromJson(whole) : this.scanUser
    await loginResponse(login)
    await UserSession.instance.login(sessionId, user)
    // A user who lacks a name or an avatar has to complete his profile first.
    if (user.userName && user.avatar) goToStart()
    else void toNamed('/login/change-profile')
  }
}
