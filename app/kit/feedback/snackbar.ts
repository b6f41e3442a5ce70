import { shallowReactive } from 'vue'
import { clock, stopwatch } from '#app/base/clock.ts'
import { entries, observeNavigation, type Entry } from '../navigation/entry.ts'

interface SnackbarOptions {
  /** In place of the warning sign. */
  icon?: string
  backgroundColor?: string
  /** Milliseconds. */
  duration?: number
  snackPosition?: 'top' | 'bottom'
  /** One dark line across the screen instead of a card. */
  isBar?: boolean
  /** Isn't about the page that is open, and stays when that closes. */
  isGeneral?: boolean
}

interface Notice extends SnackbarOptions {
  id: symbol
  page?: Entry
  /** Milliseconds since it appeared. */
  age: () => number
  title: string
  message: string
}

/** What is being told at this moment, oldest first. */
export const notices = shallowReactive<Notice[]>([])

/** Two lines are read in passing. */
const timeToRead = (message: string) => (message.length > 25 ? 7000 : 2000)

export function snackbar(title: string, message: string, options: SnackbarOptions = {}) {
  const same = notices.find((notice) => notice.title === title && notice.message === message)
  if (same) dismiss(same)
  const page = options.isGeneral ? undefined : entries.at(-1)
  const notice = { id: Symbol(), title, message, page, age: stopwatch(), ...options }
  notices.push(notice)
  clock.after(options.duration ?? timeToRead(message), () => dismiss(notice))
}

export const showToast = (message: string) => snackbar('提示', message)

/** What a page says while it closes or opens another one is meant for those who see that. */
const lastWords = 300

const endNotices = (isConcerned: (page: Entry) => boolean) =>
  notices.filter(({ page, age }) => page && isConcerned(page) && age() > lastWords).forEach(dismiss)

observeNavigation({ didPop: (closed) => endNotices((page) => page === closed) })

/** A page covers all others; dialogs and sheets let them be seen. */
export const endCoveredNotices = () => endNotices(() => true)

export function dismiss(notice: Notice) {
  const index = notices.indexOf(notice)
  if (index >= 0) notices.splice(index, 1)
}
