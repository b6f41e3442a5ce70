import { watch } from 'vue'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { entries, type Entry } from '#app/kit/navigation/entry.ts'
import { hasLeft } from '#app/services/calendars/user-calendars.ts'

const isOfLeftCalendar = ({ controller }: Entry) => !!controller?.calendar && hasLeft(controller.calendar)

/** Closes the pages of a calendar, and what lies on them, when the user no longer belongs to it. */
export const start = () =>
  watch(() => entries.find(isOfLeftCalendar), (lowest) => {
    if (!lowest) return
    for (const entry of entries.slice(entries.indexOf(lowest)).reverse()) entry.close()
    showToast('你已经不在这个日历里了')
  })
