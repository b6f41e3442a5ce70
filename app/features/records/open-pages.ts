import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { showPhotoGalleryForNetworkUrls } from '#app/features/viewer/index.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { setEventStatisticsBottomSheet } from '#app/kit/controls/tag-statistics.ts'
import { pushUnique } from '#app/kit/navigation/stack.ts'

interface DetailOptions {
  /** Begins with the text being edited. */
  initialEditorMode?: boolean
}

/** Goes back to the record's page if it is open already. It works in the record's calendar, whatever leads there. */
export async function openRecord(record: DbMenstruation, prevController?: BaseController, props: DetailOptions = {}) {
  const { eventDetailPage } = await import('./detail/event-detail-page.ts')
  const place = { calendar: getCalendar(record.calendarUuid) }
  return pushUnique(eventDetailPage, { prevController, arguments: place, argv: record, props: { ...props } })
}

/** Also where other pages show tags. */
setEventStatisticsBottomSheet(async (...given) => {
  const { showEventStatisticsBottomSheet } = await import('./tag-sheet/event-statistics-sheet.ts')
  return showEventStatisticsBottomSheet(...given)
})

/** They come from the list of their small pictures, and go back there. */
export const openPhotos = (photos: readonly string[], index: number, list: Element | null) =>
  showPhotoGalleryForNetworkUrls(photos, index, { thumbnailOf: (_, index) => list?.children[index] })

/** The wheels come with their first use. */
export async function changeTime(record: DbMenstruation) {
  const { onShowEventChangeTimePicker } = await import('#app/kit/pickers/pickers.ts')
  return onShowEventChangeTimePicker(record)
}
