import { showServiceAgreement } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { serverContact } from '#app/link/http/server-contact.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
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
  isWechatAvailable = false
  isAgree = false

  override async onInit() {
    if (this.isGuideDone) void serverContact.request()
    this.isWechatAvailable = await wechat.isAvailable()
  }

  /** Only now may the server learn of this phone. */
  async onGuideEnd() {
    if (!(await showServiceAgreement())) return
    void JpushService.instance.start()
    void serverContact.request()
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
}
