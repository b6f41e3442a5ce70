import { shallowRef } from 'vue'
import { setShownToday } from '#app/base/shown-today.ts'
import { today } from '#app/base/time.ts'
import { followDay } from '#app/kit/follow-day.ts'

/** What open pages call 今天 is 昨天 after midnight. */
export function followToday() {
  const day = shallowRef(today())
  setShownToday(() => day.value)
  return followDay((today) => (day.value = today))
}
