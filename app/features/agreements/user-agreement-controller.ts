import { toMap, toText } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { BaseController } from '#app/kit/controller.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'

export class UserAgreementController extends BaseController {
  isLoading = true
  agreementText = ''
  hasFailed = false

  override onInit() {
    return this.loadData()
  }

  async loadData() {
    Object.assign(this, { isLoading: true, hasFailed: false })
    try {
      const { data } = await UserProvider.instance.userAgreement()
      this.agreementText = toText(toMap(data)?.agreement) ?? ''
    } catch (error) {
      debugLog('The agreement could not be loaded', { error, tag: 'agreements' })
      this.hasFailed = true
    }
    this.isLoading = false
  }
}
