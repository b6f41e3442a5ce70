/*
 * Leads out of the introduction: the answer to the consent dialog decides whether the user leaves
 * it, reads an agreement or stays.
 */
import { isLogin } from '#app/base/login.ts'
import { readAgreement } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { replaceAll } from '#app/kit/navigation/routes.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { serverContact } from '#app/link/http/server-contact.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { preferences } from '#app/platform/preferences.ts'
import ConsentDialog from './ConsentDialog.vue'

export class IntroductionController extends BaseController {
  readonly slides = new PageController()

  async askForConsent() {
    void preferences.set(`display_intro_${UserSession.instance.appVersion}`, false)
    const answer = await showDialog(ConsentDialog, { isPersistent: true })
    // Only true counts as consent. Another truthy answer is handed on as the agreement to read,
    // and consent then has to be asked for anew; a falsy one changes nothing.
    if (answer === true) this.leave()
    else if (answer) void readAgreement(answer)
  }

  private leave() {
    void serverContact.request()
    replaceAll(isLogin() ? '/home' : '/sms-login')
  }
}
