/*
 * Backs the page on which the user edits his name, picture, gender, birthday, city and
 * introduction, and logs out. The getters read from the logged-in user at each access, so no copy
 * is kept here that could grow stale. Each edit asks for a value first and then hands a small
 * change to `changeProfile`, which stores it and starts sending it.
 */
import { toInteger, toText } from '#app/base/json.ts'
import { dayOf, dayStart, today } from '#app/base/time.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { DbUserAttribute, getLoginUser } from '#app/data/user/db-user.ts'
import { pickPhoto } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { showActionSheet, showPlatformDatePicker } from '#app/kit/pickers/pickers.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { isAllTold } from '#app/services/account/before-logout.ts'
import { changeProfile } from './change-profile.ts'
import { openCropEditor } from './crop/open-crop-editor.ts'
import { UploadConfig } from './crop/upload-config.ts'
import { editText } from './editor/edit-text.ts'

export interface SettingsArguments {
  /** Whether the user can log out here and delete his account. */
  showAccountActions: boolean
}

const genders = ['男', '女'] as const

/** What the user says of himself. The page shows his one live object: whatever another phone changes is seen at once. */
export class SettingsController extends BaseController<SettingsArguments | undefined> {
  /**
   * Set while the picker or the crop editor is open, so that a second tap doesn't start another
   * round.
   */
  private isSelectingAvatar = false

  get showAccountActions() {
    return this.argv?.showAccountActions ?? true
  }

  get user() {
    return getLoginUser()
  }

  get gender() {
    // Stored as an index into `genders`. Without an attribute it counts as 0 and shows '男'; an
    // index outside the list, such as 5, shows '女'.
    return genders[this.user?.getAttr(DbUserAttribute.gender, toInteger) ?? 0] ?? '女'
  }

  get birthday() {
    const date = this.user?.getDateOfBirth()
    return date && dayOf(date)
  }

  get city() {
    return this.user?.getAttr(DbAttributes.city, toText)
  }

  get introduction() {
    return this.user?.getAttr(DbAttributes.introduction, toText)
  }

  editName() {
    editText({
      title: '编辑称呼',
      hint: '请输入称呼',
      // The draft goes along with the change, and the answer decides whether the editor closes: if
      // nothing was stored, the page stays open with the text.
      onSave: (text, draft) => changeProfile((user) => (user.userName = text.trim()), [draft]),
    })
  }

  editCity() {
    this.editAttribute(DbAttributes.city, '所在城市', '请输入所在城市')
  }

  editIntroduction() {
    this.editAttribute(DbAttributes.introduction, '个人介绍', '用一句话来介绍自己')
  }

  async chooseGender() {
    const chosen = await showActionSheet(genders, '选择性别')
    // Nothing is written when the sheet is left without a choice. '女' is stored as 1, which
    // `gender` reads back.
    if (chosen) await changeProfile((user) => user.setAttr(DbUserAttribute.gender, genders.indexOf(chosen)))
  }

  async chooseBirthday() {
    const day = await showPlatformDatePicker(this.birthday, { title: '生日', lastDate: today() })
    if (day) await changeProfile((user) => user.setDateOfBirth(dayStart(day)))
  }

  async onSelectAvatar() {
    if (this.isSelectingAvatar) return
    this.isSelectingAvatar = true
    try {
      const file = await pickPhoto()
      // No `aspectRatio` is given, so the cut is a square, which fits the circle. Going back in
      // the picker or in the editor leaves `picture` empty and the old avatar in place.
      const picture = file && (await openCropEditor(UploadConfig.of({ title: '编辑头像', isCircle: true, file }), this))
      if (picture) await changeProfile((user) => (user.avatar = picture.getNetworkUri()))
    } finally {
      // Also reached when picking or cropping throws; otherwise the avatar could not be chosen
      // again on this page.
      this.isSelectingAvatar = false
    }
  }

  async logOut() {
    if (!(await confirm('退出登录', '是否退出登录'))) return
    // The second question comes only if `isAllTold` doesn't confirm; when it does, the first yes
    // is enough.
    if ((await atWork(isAllTold)) || (await this.mayLeaveUndone())) await UserSession.instance.logout()
  }

  private mayLeaveUndone() {
    const consequence = '您最近的修改或删除还没有送达服务器。现在退出，别人看到的仍是原来的内容，直到您在这部手机上再次登录。'
    return confirm('还有内容没有送达', consequence, { confirm: '仍要退出', isDangerous: true })
  }

  private editAttribute(key: string, title: string, hint: string) {
    // Unlike the name, the text is stored untrimmed, just as it was typed.
    editText({ title, hint, onSave: (text, draft) => changeProfile((user) => user.setAttr(key, text), [draft]) })
  }
}
