/*
 * Runs a full-screen welcome page that logs in through WeChat. `onWechatLogin` first makes sure of
 * the user's consent, then gets a code from WeChat and passes it to the shared `logIn`, while
 * `isLoading` marks the last step.
 */
import { readAgreement } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { enterFullScreen, exitFullScreen } from '#app/kit/theme/theme.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { logIn } from '../log-in.ts'
import { wechat } from '../wechat.ts'
import ConsentDialog from './ConsentDialog.vue'

export class NimbraWelcomeController extends BaseController {
  isAgree = false
  isLoading = false
  isWechatAvailable = wechat.isAvailable()

  override onInit() {
    this.own(wechat.onChange(() => (this.isWechatAvailable = wechat.isAvailable())))
    return enterFullScreen()
  }

  override onClose() {
    void exitFullScreen()
  }

  async onWechatLogin() {
    if (!this.isAgree && !(await this.agree())) return
    const code = await wechat.authorise()
    // No code means that the user refused. `isLoading` is looked at only after the wait, because a
    // second tap may have got its code meanwhile; nothing can come between this check and setting
    // the flag.
    if (!code || this.isLoading) return
    this.isLoading = true
    await logIn(() => UserProvider.instance.loginForWechat(code))
    this.isLoading = false
  }

  /** Holds for this time only. Whoever reads the texts first is asked again. */
  private async agree() {
    const answer = await showDialog(ConsentDialog)
    if (answer === 'agreement' || answer === 'privacy_policy') void readAgreement(answer)
    return answer === true
  }
}
