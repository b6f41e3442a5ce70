/*
 * Fetches the agreement's text when the page opens; the request runs through MoreRows, which is
 * given loadData.
 */
import { toMap, toText } from '#app/base/json.ts'
import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'

export class UserAgreementController extends BaseController {
  agreementText = ''
  readonly reading = new MoreRows(() => this.loadData())

  override onInit() {
    return this.reading.load()
  }

  private async loadData() {
    const { data } = await UserProvider.instance.userAgreement()
    // An answer without a readable agreement leaves an empty text, not undefined.
    this.agreementText = toText(toMap(data)?.agreement) ?? ''
    return false
  }
}
