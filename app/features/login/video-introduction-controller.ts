import { showServiceAgreement } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { preload } from '#app/kit/navigation/routes.ts'
import { serverContact } from '#app/link/http/server-contact.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { JpushService } from '#app/services/push/jpush-service.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { logIn } from './log-in.ts'
import { wechat } from './wechat.ts'

export class VideoIntroductionController extends BaseController {
  /** The feature guide has been passed and the agreements accepted, perhaps in an earlier run. */
  isGuideDone = cacheNow(CacheAttribute.babyHomeGuide) === true
  isMoreLogin = false
  /** WeChat or the server is being waited for. */
  isLoading = false
  isWechatAvailable = wechat.isAvailable()
  isAgree = false

  override onInit() {
    if (this.isGuideDone) this.greetServer()
    this.own(wechat.onChange(() => (this.isWechatAvailable = wechat.isAvailable())))
  }

  override onReady() {
    preload('/sms-login')
  }

  async onGuideEnd() {
    if (!(await showServiceAgreement())) return
    this.greetServer()
    this.isGuideDone = true
    void cacheSet(CacheAttribute.babyHomeGuide, true)
  }

  async onWechatLogin() {
    this.isAgree ||= await showServiceAgreement()
    if (!this.isAgree) return
    this.isLoading = true
    const code = await wechat.authorise()
    if (code) await logIn(() => UserProvider.instance.loginForWechat(code))
    this.isLoading = false
  }

  /** Before the user has agreed, the server learns nothing of this phone. */
  private greetServer() {
    void serverContact.request()
    if (!UserSession.instance.jpushId) void JpushService.instance.start()
  }
}
