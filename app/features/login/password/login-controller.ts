/*
 * Logs in with a phone number and a password. `onLogin` checks consent, number and password in
 * that order, then gives the shared `logIn` a request that carries only the digest of the
 * password.
 */
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { goToStart } from '#app/kit/navigation/routes.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { logIn } from '../log-in.ts'
import { phoneNumberIn } from '../sms-code-controller.ts'
import { digestOf } from './password-digest.ts'

/** Whoever comes here while logged in is logged out first. */
export class LoginController extends BaseController {
  phone = ''
  password = ''
  isAgree = false
  isLoading = false

  override onInit() {
    if (!UserSession.instance.isLogin) return
    // The pages below showed the diary of whoever was logged in.
    this.own(this.routeEntry!.guard(() => this.leave()))
    return UserSession.instance.logout({ isGoLoginPage: false })
  }

  setPhone(text: string) {
    this.phone = phoneNumberIn(text)
  }

  async onLogin() {
    if (this.isLoading) return
    if (!this.isAgree) return showToast('请先同意用户协议')
    // `phoneNumberIn` has already cut the number to 11 digits, so what fails here is too short.
    if (this.phone.length !== 11) return showToast('请输入正确的手机号')
    if (!this.password) return showToast('请输入密码')
    this.isLoading = true
    // The digest is made inside the callback, so its failure is reported like that of the request.
    await logIn(async () => UserProvider.instance.login(this.phone, await digestOf(this.password)))
    this.isLoading = false
  }

  /**
   * Goes to the start itself and answers `false`, so that the ordinary way back is refused.
   */
  private leave() {
    goToStart()
    return false
  }
}
