import { debugLog } from '#app/base/log.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { PhotoAsset } from '#app/platform/photo-asset.ts'
import { observe } from '#app/store/row.ts'
import { isInAlbum } from './album-files.ts'

/** Which photos of the phone the album has already: each is looked up once, when it is first seen. */
export class ImportedMarks {
  private readonly marks = new Map<string, { isImported: boolean }>()
  private readonly calendar: DbAppsCalendar

  constructor(calendar: DbAppsCalendar) {
    this.calendar = calendar
  }

  /** Reactive: true as soon as it is known. */
  has(asset: PhotoAsset) {
    const mark = this.marks.get(asset.id) ?? this.lookUp(asset)
    return mark.isImported
  }

  private lookUp(asset: PhotoAsset) {
    const mark = observe({ isImported: false })
    this.marks.set(asset.id, mark)
    isInAlbum(this.calendar, asset)
      .then((isImported) => (mark.isImported = isImported))
      .catch((error) => debugLog('Nobody knows whether a photo is in the album', { error, tag: 'photos' }))
    return mark
  }
}
