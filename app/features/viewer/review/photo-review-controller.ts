/*
 * Builds a Gallery from the files when the controller starts and describes the slide in view. The
 * texts are getters that go through currentFile to the gallery's current slide, so they follow
 * each turn of the pages, and they can be read only after onInit.
 */
import { getDisplayAgeTitle } from '#app/base/ages.ts'
import { toFormat } from '#app/base/date-texts.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { BaseController } from '#app/kit/controller.ts'
import { Gallery } from '../gallery.ts'

interface Reviewed {
  files: readonly DbFileInfo[]
  initialIndex: number
}

/** Leafs through photos and films, says when they were taken, and plays one. */
export class PhotoReviewController extends BaseController<Reviewed> {
  isShowBars = true
  gallery!: Gallery

  override onInit() {
    const { files, initialIndex } = this.argv
    const tap = () => (this.isShowBars = !this.isShowBars)
    this.gallery = new Gallery(files, { initialIndex, tap, close: () => this.popAndBack() })
    // Set for every slide in advance, true for films only.
    for (const slide of this.gallery.slides.all) slide.film.startsAlone = slide.isFilm
  }

  get currentFile() {
    // Slides may also hold addresses, but this gallery was made from file records alone.
    return this.gallery.current.of as DbFileInfo
  }

  /** The day on which it was taken. */
  get title() {
    const { createDateTime } = this.currentFile
    return createDateTime ? toFormat(createDateTime, 'yyyy年MM月dd日') : ''
  }

  /** How old the child was. */
  get subTitle() {
    const { createDateTime: now = '' } = this.currentFile
    const isChild = this.current?.calendar.style === DbAppsCalendarStyle.childrenCalendar
    // The baby card is asked for only in a children's calendar; without a current calendar isChild
    // is false and the age stays empty.
    const birthday = isChild ? this.currentCalendar.getBabyCard().babyBirthday : undefined
    return birthday ? getDisplayAgeTitle(birthday, { now }) : ''
  }
}
