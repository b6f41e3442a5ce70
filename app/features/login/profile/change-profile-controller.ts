/*
 * Lets the user set a name and an avatar, either for his first profile or to edit the one he has.
 * The fields start from the session's user, `save` sends them to the server and brings the answer
 * back into the session. Afterwards a new user goes on to the start, while an editor returns to
 * where he came from.
 */
import { toList } from '#app/base/json.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { goToStart } from '#app/kit/navigation/routes.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'

/** Whoever is new here gives himself a name before he sees his home page. */
export type ChangeProfileType = 'NewUserChangeProfile' | 'ChangeProfileTypeEditor'

export class ChangeProfileController extends BaseController<ChangeProfileType | undefined> {
  name = ''
  avatar = ''
  faces: string[] = []
  isChoosing = false
  isSaving = false

  get isNewUser() {
    // A missing argument counts as a new user too.
    return this.argv !== 'ChangeProfileTypeEditor'
  }

  override onInit() {
    const user = UserSession.instance.userInfo ?? new DbUser()
    this.name = user.userName ? user.getUserName() : ''
    this.avatar = user.getAvator()
    // A new user can't go back from here; saving is what takes him on.
    if (this.isNewUser) this.own(this.routeEntry!.guard(() => false))
    // A failure stays silent, because opening the chooser tries again while there are no faces.
    void this.loadFaces().catch(() => {})
  }

  async onFaceIconButtonPress() {
    this.isChoosing = !this.isChoosing
    // The chooser opens at once and closes again if the faces can't be loaded.
    if (this.isChoosing && !this.faces.length) this.isChoosing = await tryCall(() => this.loadFaces())
  }

  async submitChange() {
    if (!this.name.trim() || this.isSaving) return
    this.isSaving = true
    const isSaved = await tryCall(() => this.save())
    this.isSaving = false
    // The page may have been closed during the save; moving on then would pull the user away from
    // wherever he is now.
    if (!isSaved || this.isClosed) return
    if (this.isNewUser) goToStart()
    else this.popAndBack()
  }

  private async save() {
    const reply = await UserProvider.instance.changeProfile(this.avatar, this.name.trim())
    const changed = await reply.shouldBindWithResponse((payload) => DbUser.fromJson(payload))
    const { avatar, userName } = changed
    await UserSession.instance.updateUserInfo(changed)
    // Read only after the update, so that the check below sees the session's present user.
    const user = UserSession.instance.userInfo!
    // What he changed elsewhere and the server doesn't know yet is kept, but not in place of this.
    if (!user.isSync) await Object.assign(user, { avatar, userName }).save()
  }

  private async loadFaces() {
    this.faces = toList((await UserProvider.instance.getPublicFace()).responseData(), String)
  }
}
