import { clock, stopwatch } from '#app/base/clock.ts'
import { digitsOf } from '#app/base/typed-numbers.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'

/** Shown while no countdown runs. */
const idle = 60

/** For pages on which a code that comes by SMS proves whose number it is. */
export abstract class SmsCodeController extends BaseController {
  phone = ''
  code = ''
  /** Seconds until another code may be asked for. */
  countdown = idle
  private sinceAsked = stopwatch()
  private cancelTick = () => {}

  get mayRequestSms() {
    return this.countdown === idle
  }

  get verifyCodeText() {
    return this.mayRequestSms ? '获取验证码' : `${this.countdown}秒后重发`
  }

  setPhone(text: string) {
    this.phone = phoneNumberIn(text)
  }

  /** Some keypads fill a code in twice. */
  setCode(text: string) {
    this.code = digitsOf(text).replace(/^(\d{4})\1$/, '$1')
  }

  override onClose() {
    this.cancelTick()
  }

  protected sendCode() {
    this.startVerifyCodeTime()
    return tryCall(async () => (await UserProvider.instance.sendPhoneSms(this.phone)).responseMessage())
  }

  /** Follows the clock, for the timers of a phone rest while its user looks for the code elsewhere. */
  private startVerifyCodeTime() {
    this.sinceAsked = stopwatch()
    this.tick()
  }

  private tick() {
    const left = Math.ceil(idle - this.sinceAsked() / 1000)
    if (left < 1) return this.endCountdown()
    this.countdown = left - 1
    this.cancelTick = clock.after(1000, () => this.tick())
  }

  private endCountdown() {
    this.cancelTick()
    this.countdown = idle
  }
}

/** Numbers are pasted and filled in with spaces and the country's code. */
export const phoneNumberIn = (text: string) => digitsOf(text).replace(/^86(?=1\d{10})/, '').slice(0, 11)
