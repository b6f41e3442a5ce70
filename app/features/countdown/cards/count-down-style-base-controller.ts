/*
 * Lets a user try looks on one card, then keeps or drops them. While the editor is open, `trial`
 * covers the event's own look and the event itself isn't written. On closing, the choices are
 * merged with what the event holds by then and saved together with the chosen photo; files that
 * are no longer needed are deleted.
 */
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { loadFile, deleteFile } from '#app/data/file/local-copy.ts'
import { BaseController } from '#app/kit/controller.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { isSame, joinValues } from '#app/store/merge.ts'
import { showCardStyle } from '../style/show-card-style.ts'
import { lookOf, writeLook, type CardLook } from './card-look.ts'

/** One card and its look. */
export class CountDownStyleBaseController extends BaseController {
  readonly event: DbCalendarEvent
  /** What the user tries on; it isn't the card's own yet. */
  trial?: CardLook
  /**
   * Photos loaded during the current trial. `keep` decides which of their files stay.
   */
  private photos: DbFileInfo[] = []

  constructor(event: DbCalendarEvent) {
    super()
    this.event = event
  }

  get look(): CardLook {
    return this.trial ?? lookOf(this.event)
  }

  tryOn(changes: CardLook) {
    // Makes a new object instead of changing the old one, because `before` in `showEditorCard`
    // still refers to the first look.
    if (this.trial) this.trial = { ...this.trial, ...changes }
  }

  async tryPhoto(photo: File) {
    const calendar = this.event.userIndex?.calendar ?? this.currentCalendar
    const info = new DbFileInfo(DbFileInfoSourceType.countdown, inCalendar(calendar))
    await loadFile(info, photo)
    this.photos.push(info)
    this.tryOn({ background: info.getNetworkUri() })
  }

  /** The card changes at once with every choice. Only the cross gives them up. */
  async showEditorCard() {
    // A trial also marks an open editor, so a second call does nothing.
    if (this.trial) return
    const before = (this.trial = lookOf(this.event))
    const isGivenUp = await showCardStyle(this)
    // Read again after the wait, since the event may have changed while the editor was open.
    // `before` then tells whose value is the changed one.
    const theirs = lookOf(this.event)
    const look = isGivenUp ? theirs : joinValues({ known: [before], ours: this.trial, theirs })
    this.trial = undefined
    await this.keep(look)
  }

  private async keep(look: CardLook) {
    const { event, photos } = this
    this.photos = []
    const files = photos.filter((photo) => photo.getNetworkUri() === look.background)
    // An unchanged look, as after the cross, counts as kept without a save. If the save fails, the
    // chosen photo is deleted along with the others.
    const isKept = isSame(look, lookOf(event)) || (await saveChange(event, () => writeLook(event, look), { files }))
    const unused = photos.filter((photo) => !isKept || !files.includes(photo))
    await Promise.all(unused.map(deleteFile))
  }
}
