import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { setOpenCountdown } from '#app/services/reminders/open-countdown.ts'

/** A tapped reminder shows its countdown, also when the tap has started the app. */
export const start = () => setOpenCountdown(showCards)

async function showCards(events: readonly DbCalendarEvent[]) {
  const { countdownDetailPage } = await import('./detail/detail-page.ts')
  return push(countdownDetailPage, { argv: { events, index: 0 } })
}
