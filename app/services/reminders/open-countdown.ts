import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

type OpenCountdown = (events: DbCalendarEvent[]) => unknown

let open: OpenCountdown = () => {}

/** The page of countdowns tells here how it is opened. */
export function setOpenCountdown(show: OpenCountdown) {
  open = show
}

/** Shows these countdowns side by side, the first one in front. */
export const openCountdown: OpenCountdown = (events) => open(events)
