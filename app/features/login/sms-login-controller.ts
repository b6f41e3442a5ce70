/*
 * Logs in with a phone number and an SMS code, building on the fields and countdown of
 * `SmsCodeController`. Asking for a code and logging in both wait for the agreement first.
 */
import { showServiceAgreement } from '#app/features/agreements/index.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { logIn } from './log-in.ts'
import { SmsCodeController } from './sms-code-controller.ts'

export class SmsLoginController extends SmsCodeController {
  isAgree = false
  isLoading = false

  get canSubmit() {
    return this.phone !== '' && this.code !== ''
  }

  async requestSms() {
    if (this.phone.length !== 11) return snackbar('提示', '请输入正确的手机号')
    if (await this.agree()) await this.sendCode()
  }

  async onLogin() {
    if (this.isLoading || !(await this.agree())) return
    if (!this.phone) return snackbar('提示', '请输入手机号')
    if (!this.code) return snackbar('提示', '请输入4位短信验证码')
    this.isLoading = true
    await logIn(() => UserProvider.instance.loginForPhone(this.phone, this.code))
    this.isLoading = false
  }

  private async agree() {
    // Consent once given is kept and not asked for again; after a refusal the next attempt asks
    // anew.
    return (this.isAgree ||= await showServiceAgreement())
  }
}
