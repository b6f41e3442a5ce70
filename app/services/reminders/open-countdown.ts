import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

type OpenCountdown = (events: DbCalendarEvent[]) => unknown

let open: OpenCountdown | undefined
/** A tap that starts the app may come before the page is ready. */
let waiting: DbCalendarEvent[] | undefined

/** The page of countdowns tells here how it is opened. */
export function setOpenCountdown(show: OpenCountdown) {
  open = show
  if (waiting) show(waiting)
  waiting = undefined
}

/** Shows these countdowns side by side, the first one in front. */
export const openCountdown: OpenCountdown = (events) => (open ? open(events) : (waiting = events))
