/*
 * Sets a new password for a phone number that is proven by an SMS code. `requestSms` sends the
 * code and opens the way to submit; `submitLogin` checks the fields one by one, sends the password
 * as a digest and leaves the page on success.
 */
import { showToast, snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { SmsCodeController } from '../sms-code-controller.ts'
import { digestOf } from './password-digest.ts'

export class ForgetPasswordController extends SmsCodeController {
  password = ''
  isShowPassword = false
  /** A code has been asked for, and no change is under way. */
  canSubmit = false

  requestSms() {
    if (!this.phone) return showToast('请输入手机号')
    // Set before the code is sent, so a failed sending does not take it back.
    this.canSubmit = true
    return this.sendCode()
  }

  async submitLogin() {
    if (!this.phone) return showToast('请输入手机号')
    if (!this.code) return showToast('请输入验证码')
    if (!this.password) return showToast('请输入密码')
    this.canSubmit = false
    if (await tryCall(() => this.changePassword())) {
      this.popAndBack()
      snackbar('提示', '修改成功', { icon: 'check_circle' })
    }
    // Reached after a failure too, so that the user can try again.
    this.canSubmit = true
  }

  private async changePassword() {
    const reply = await UserProvider.instance.changePasswd(this.phone, await digestOf(this.password), this.code)
    await reply.shouldBindWithResponse(({ result }) => result || undefined)
  }
}
