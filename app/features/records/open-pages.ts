import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { showPhotoGalleryForNetworkUrls } from '#app/features/viewer/index.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { setEventStatisticsBottomSheet } from '#app/kit/controls/tag-statistics.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { pushUnique } from '#app/kit/navigation/stack.ts'

interface DetailOptions {
  /** Begins with the text being edited. */
  initialEditorMode?: boolean
}

/** Goes back to the record's page if it is open already. It works in the record's calendar, whatever leads there. */
export function openRecord(record: DbMenstruation, prevController?: BaseController, props: DetailOptions = {}) {
  const place = { calendar: getCalendar(record.calendarUuid) }
  const options = { prevController, arguments: place, argv: record, props: { ...props } }
  return openWith(() => import('./detail/event-detail-page.ts'), ({ eventDetailPage }) => pushUnique(eventDetailPage, options))
}

/** Also where other pages show tags. */
setEventStatisticsBottomSheet((...given) =>
  openWith(() => import('./tag-sheet/event-statistics-sheet.ts'), (sheet) => sheet.showEventStatisticsBottomSheet(...given)),
)

/** They come from the list of their small pictures, and go back there. */
export const openPhotos = (photos: readonly string[], index: number, list: Element | null) =>
  showPhotoGalleryForNetworkUrls(photos, index, { thumbnailOf: (_, index) => list?.children[index] })

/** The wheels come with their first use. */
export const changeTime = (record: DbMenstruation) =>
  openWith(() => import('#app/kit/pickers/pickers.ts'), (pickers) => pickers.onShowEventChangeTimePicker(record))
