import { clock } from '#app/base/clock.ts'
import { showServiceAgreement } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { logIn, tryCall } from './log-in.ts'

/** Shown while no countdown runs. */
const idle = 60

export class SmsLoginController extends BaseController {
  phone = ''
  code = ''
  isAgree = false
  isLoading = false
  /** Seconds until another code may be asked for. */
  countdown = idle
  private mayAskAgainAt = 0
  private cancelTick = () => {}

  get canSubmit() {
    return this.phone !== '' && this.code !== ''
  }

  get mayRequestSms() {
    return this.countdown === idle
  }

  get verifyCodeText() {
    return this.mayRequestSms ? '获取验证码' : `${this.countdown}秒后重发`
  }

  /** Numbers are pasted and filled in with spaces and the country's code. */
  setPhone(text: string) {
    this.phone = digitsOf(text).replace(/^86(?=1\d{10})/, '').slice(0, 11)
  }

  /** Some keypads fill a code in twice. */
  setCode(text: string) {
    this.code = digitsOf(text).replace(/^(\d{4})\1$/, '$1')
  }

  async requestSms() {
    if (this.phone.length !== 11) return snackbar('提示', '请输入正确的手机号')
    if (!(await this.agree())) return
    this.startVerifyCodeTime()
    await tryCall(async () => (await UserProvider.instance.sendPhoneSms(this.phone)).responseMessage())
  }

  async onLogin() {
    if (this.isLoading || !(await this.agree())) return
    if (!this.phone) return snackbar('提示', '请输入手机号')
    if (!this.code) return snackbar('提示', '请输入4位短信验证码')
    this.isLoading = true
    await logIn(() => UserProvider.instance.loginForPhone(this.phone, this.code))
    this.isLoading = false
  }

  override onClose() {
    this.cancelTick()
  }

  private async agree() {
    return (this.isAgree ||= await showServiceAgreement())
  }

  /** Follows the clock, for the timers of a phone rest while its user looks for the code elsewhere. */
  private startVerifyCodeTime() {
    this.mayAskAgainAt = clock.now() + idle * 1000
    this.tick()
  }

  private tick() {
    const left = Math.ceil((this.mayAskAgainAt - clock.now()) / 1000)
    if (left < 1) return this.endCountdown()
    this.countdown = left - 1
    this.cancelTick = clock.after(1000, () => this.tick())
  }

  private endCountdown() {
    this.cancelTick()
    this.countdown = idle
  }
}

const digitsOf = (text: string) => text.replace(/\D/g, '')
