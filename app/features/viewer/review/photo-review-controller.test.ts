/*
 * Checks the two texts that PhotoReviewController derives from a photo's time and the calendar's
 * style. Each row builds a calendar, one file and a controller, and closes the controller after
 * reading both texts.
 */
import { expect, test } from 'vitest'
import { DbAppsCalendar, DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { make, type BaseArgument } from '#app/kit/controller.ts'
import { PhotoReviewController } from './photo-review-controller.ts'

const { childrenCalendar, privateCalendar } = DbAppsCalendarStyle

// With a birthday on 1 February, 5 March gives one month and four days; 5 January lies before the
// birth and gives no age.
test.each([
  [childrenCalendar, '2026-03-05 10:00:00', '2026年03月05日', '1 个月零 4 天'],
  [childrenCalendar, '2026-01-05 10:00:00', '2026年01月05日', ''],
  [childrenCalendar, undefined, '', ''],
  [privateCalendar, '2026-03-05 10:00:00', '2026年03月05日', ''],
])('in a calendar of style %s a photo of %s says "%s" and "%s"', (style, createDateTime, title, subTitle) => {
  const calendar = DbAppsCalendar.of({ style })
  // The private calendar gets a birthday too, so its empty age can come only from the style.
  calendar.updateBabyCard(AppsCalendarBabyCard.of({ babyBirthday: '2026-02-01 08:00:00.000000' }))
  const files = [new DbFileInfo('record', { createDateTime })]
  const current = { calendar } as BaseArgument['current']
  const page = make(PhotoReviewController, { arguments: { current, argv: { files, initialIndex: 0 } } })
  expect(page).toMatchObject({ title, subTitle })
  page.close()
})
