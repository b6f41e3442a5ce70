/*
 * Edits the name of the logged-in user, starting empty if there is none, and stores it through
 * `changeProfile` together with the draft.
 */
import { getLoginUser } from '#app/data/user/db-user.ts'
import { changeProfile } from '#app/features/profile/index.ts'
import { NameController } from './name-controller.ts'

export class ChangeUsernameController extends NameController {
  readonly title = '修改昵称'
  readonly label = '我的昵称'
  readonly hint = '请输入昵称'

  override onInit() {
    this.begin(getLoginUser()?.userName ?? '')
  }

  protected store(name: string) {
    return changeProfile((user) => (user.userName = name), [this.draft])
  }
}
