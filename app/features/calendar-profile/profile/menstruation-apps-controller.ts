/*
 * Serves the profile page of the current calendar. Getters read the rows anew at each access, and
 * the `onSave` methods write single changes back through `saveChange`. Most details of the child
 * pass through `saveCard`; the name has its own way, as it is kept in two places. Pictures from
 * the album and the camera share `saveAvatar`, which has them cropped and then stores them with
 * the user or with the calendar.
 */
import { getDisplayAgeTitle } from '#app/base/ages.ts'
import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import { atTimeOfDay, getTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { dayStart, now, partsOf, type Day } from '#app/base/time.ts'
import type { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { members } from '#app/data/calendar/db-calendar-user-index.ts'
import { pickPhoto } from '#app/features/photo-picker/index.ts'
import { changeProfile, openCropEditor, UploadConfig } from '#app/features/profile/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { camera } from '#app/platform/camera.ts'
import { detour } from '#app/services/photos/detour.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { saveCalendarFace } from './save-face.ts'

/** One calendar as its member sees it. Rows are live: what another phone changes shows at once. */
export class MenstruationAppsController extends BaseController {
  get isForChild() {
    return this.currentCalendar.style === DbAppsCalendarStyle.childrenCalendar
  }

  get isPrivate() {
    return this.currentCalendar.style === DbAppsCalendarStyle.privateCalendar
  }

  /** Face and name of a private calendar are its owner's. */
  get isOwn() {
    return this.isPrivate && this.currentCalendar.userId === getUserId()
  }

  get babyCard() {
    return this.currentCalendar.getBabyCard()
  }

  /**
   * Deleted places can still be among the rows, so they are filtered out here.
   */
  get members() {
    return members.all.filter(({ calendarUuid, isDelete }) => calendarUuid === this.currentCalendar.uuid && !isDelete)
  }

  /**
   * A child's calendar shows the age, or a note that the birthday is missing; the others show the
   * days since the calendar was made.
   */
  getDaysWithUser() {
    const { babyBirthday } = this.babyCard
    if (this.isForChild) return babyBirthday ? getDisplayAgeTitle(babyBirthday) : '还没有填写生日'
    const { days } = partsOf(this.currentCalendar.getCreated()).until(partsOf(now()))
    return `我们已经一起度过了${days}天`
  }

  /**
   * The name stands both on the calendar and on its baby card. One change sets both, so that they
   * cannot drift apart, and the draft goes into the same save.
   */
  onSaveChangeBabyName(name: string, draft: DbDraft) {
    const calendar = this.currentCalendar
    return saveChange(
      calendar,
      () => {
        calendar.roleName = name
        calendar.changeBabyCard({ babyName: name })
      },
      { drafts: [draft] },
    )
  }

  onSaveBabySex(babySex: '男' | '女') {
    return this.saveCard({ babySex })
  }

  /** The time of birth stays. */
  onSaveBabyBirthday(day: Day) {
    const { babyBirthday } = this.babyCard
    // A birthday of 1 May, 08:30, moved to 3 May becomes 3 May, 08:30. Without an earlier birthday
    // the start of the day is taken.
    return this.saveCard({ babyBirthday: babyBirthday ? atTimeOfDay(day, getTimeOfDay(babyBirthday)) : dayStart(day) })
  }

  onSaveBornTime(time: TimeOfDay) {
    // While no birthday is known, the time is put on today's date.
    return this.saveCard({ babyBirthday: atTimeOfDay(this.babyCard.babyBirthday ?? now(), time) })
  }

  onSaveBabyBloodType(bloodType: string) {
    return this.saveCard({ bloodType })
  }

  onSaveRelationShip(relationship: string) {
    // This belongs to the member's own row and not to the calendar: each member is something else
    // to the child.
    const member = this.current!
    return saveChange(member, () => member.setRelationship(relationship))
  }

  onPhotoUploadAvatar() {
    return this.saveAvatar(pickPhoto)
  }

  onCameraUploadAvatar() {
    return this.saveAvatar(() => detour(camera.takePhoto))
  }

  private saveCard(changes: Partial<AppsCalendarBabyCard>) {
    const calendar = this.currentCalendar
    return saveChange(calendar, () => calendar.changeBabyCard(changes))
  }

  /**
   * The source comes as a function, so that a failure while picking or taking the photo is caught
   * here as well.
   */
  private async saveAvatar(take: () => Promise<File | undefined>) {
    try {
      const photo = await take()
      const file = photo && (await openCropEditor(UploadConfig.of({ title: '编辑头像', isCircle: true, file: photo }), this))
      // No photo or no cropped file ends it quietly, without a message.
      if (!file) return
      // The face of one's own private calendar is the user's picture, so the profile changes and
      // not the calendar.
      if (this.isOwn) await changeProfile((user) => (user.avatar = file.getNetworkUri()))
      else await saveCalendarFace(this.currentCalendar, file)
    } catch (error) {
      debugLog('The picture was not taken over', { error, tag: 'calendars' })
      showToast('图片无法使用，请换一张再试')
    }
  }
}
