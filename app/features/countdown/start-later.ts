import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { setOpenCountdown } from '#app/services/reminders/open-countdown.ts'

/** A tapped reminder shows its countdown, also when the tap has started the app. */
export const start = () => setOpenCountdown(showCards)

const showCards = (events: readonly DbCalendarEvent[]) =>
  openWith(() => import('./detail/detail-page.ts'), ({ countdownDetailPage }) =>
    push(countdownDetailPage, { argv: { events, index: 0 } }),
  )
