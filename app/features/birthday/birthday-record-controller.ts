import { today, type Day } from '#app/base/time.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { askForText } from '#app/kit/dialog/dialog.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { saveChange, tryToStore } from '#app/kit/save-change.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { TabViewController } from '#app/kit/tabs/tab-view-controller.ts'
import { childFor } from '#app/services/calendars/chosen-child.ts'
import { pickImage } from '#app/services/photos/take-photo.ts'
import { birthdayPhotosOf, isOf, newBirthdayPhoto } from './birthday-photos.ts'
import { yearsOf, type ChildYear } from './child-years.ts'
import { addRelation, relationsOf } from './relations.ts'

const { childrenCalendar } = DbAppsCalendarStyle

/** A photo of each birthday with each relative: a tab for each of them, and in it a place for each year. */
export class BirthdayRecordController extends BaseController {
  readonly pages = new PageController()
  readonly strip = this.own(make(TabViewController))
  /** Those with a tab. One that was only offered and has no photo keeps it until the page closes. */
  relations: readonly DbTags[] = []
  private photos: readonly DbCalendarEvent[] = []
  private today: Day = today()
  private lastName = ''

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.addEver(() => this.pages.page, () => this.strip.onPageChange(this.pages))
    this.addEver(() => relationsOf(this.currentCalendar), () => this.keepTabs())
    this.openChild()
  }

  get isOfChild() {
    return this.currentCalendar.style === childrenCalendar
  }

  get years(): readonly ChildYear[] {
    const { babyBirthday } = this.currentCalendar.getBabyCard()
    return this.isOfChild && babyBirthday ? yearsOf(babyBirthday, this.today) : []
  }

  get hiddenRelations() {
    return relationsOf(this.currentCalendar).filter((tag) => !this.relations.includes(tag))
  }

  photoOf({ name }: DbTags, year: ChildYear) {
    return this.photos.findLast((photo) => isOf(photo, name, year))
  }

  /** Without a birthday there are no years. */
  async introduceChild() {
    if (this.isOfChild) return toNamed('/home/menstruation/menstruation-apps', { prevController: this })
    await toNamed('/home/menstruation/calendar-baby-edit', { argv: { style: childrenCalendar } })
    this.openChild()
  }

  showRelation(tag: DbTags) {
    if (!this.relations.includes(tag)) this.relations = [...this.relations, tag]
    this.pages.animateToPage(this.relations.indexOf(tag))
  }

  async createRelation() {
    const name = await askForText(`${this.currentCalendar.getCalendarName()}与她/他的关系是？`, {
      hint: '与宝宝的关系',
      confirm: '创建',
      initialText: this.lastName,
      hear: (text) => (this.lastName = text),
    })
    if (name) await tryToStore(async () => this.showRelation(await addRelation(this.currentCalendar, name)))
  }

  async addPhoto({ name }: DbTags, year: ChildYear) {
    await this.takePhoto(newBirthdayPhoto(this.currentCalendar, name, year))
  }

  /** Takes the photo anew, too: it is wanted, also when somebody has deleted the one before meanwhile. */
  async takePhoto(event: DbCalendarEvent) {
    await tryToAdd(async () => {
      const photo = await pickImage(this.currentCalendar, DbFileInfoSourceType.birthday)
      if (photo) await saveChange(event, () => Object.assign(event, { isDelete: false }).setBirthdayPhoto(photo), { files: [photo] })
    })
  }

  /** Two phones may have taken one of the same birthday: none of them comes forth now. */
  async deletePhoto({ name }: DbTags, year: ChildYear) {
    const photos = this.photos.filter((photo) => isOf(photo, name, year))
    await saveChange(photos, () => photos.forEach((photo) => (photo.isDelete = true)))
  }

  /** From the calendar of somebody else the way leads to the child that the user has chosen. */
  private openChild() {
    this.current = childFor(this.current!) ?? this.current
    if (!this.isOfChild) return
    this.firstSight = this.own(birthdayPhotosOf(this.currentCalendar).live((photos) => this.showPhotos(photos))).shown
  }

  private showPhotos(photos: readonly DbCalendarEvent[]) {
    this.photos = photos
    this.keepTabs()
  }

  /** Whoever is reading stays where he is: what others add comes last. */
  private keepTabs() {
    const all = relationsOf(this.currentCalendar)
    const kept = this.relations.filter((tag) => all.includes(tag))
    const isShown = (tag: DbTags) => tag.isDisplayed() || this.photos.some((photo) => photo.getCategory() === tag.name)
    this.relations = [...kept, ...all.filter((tag) => isShown(tag) && !kept.includes(tag))]
  }
}
