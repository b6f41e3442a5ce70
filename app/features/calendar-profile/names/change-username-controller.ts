import { getLoginUser } from '#app/data/user/db-user.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { sendProfile } from '#app/services/profile/send-profile.ts'
import { NameController } from './name-controller.ts'

export class ChangeUsernameController extends NameController {
  readonly title = '修改昵称'
  readonly label = '我的昵称'
  readonly hint = '请输入昵称'

  override onInit() {
    this.begin(getLoginUser()?.userName ?? '')
  }

  protected async store(name: string) {
    const user = getLoginUser()!
    const isStored = await saveChange(user, () => (user.userName = name), { drafts: [this.draft] })
    void sendProfile()
    return isStored
  }
}
