import { push } from '#app/kit/navigation/stack.ts'
import { setOpenCountdown } from '#app/services/reminders/open-countdown.ts'
import { countdownDetailPage } from './detail/detail-page.ts'

/** A tapped reminder shows its countdown, also when the tap has started the app. */
export const start = () => setOpenCountdown((events) => push(countdownDetailPage, { argv: { events, index: 0 } }))
