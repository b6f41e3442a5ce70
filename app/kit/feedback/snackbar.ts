import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'

export interface SnackbarOptions {
  backgroundColor?: string
  /** Milliseconds. */
  duration?: number
  snackPosition?: 'top' | 'bottom'
  /** One dark line across the screen instead of a card. */
  isBar?: boolean
}

export interface Notice extends SnackbarOptions {
  id: symbol
  title: string
  message: string
}

/** What is being told at this moment, oldest first. */
export const notices = shallowReactive<Notice[]>([])

export function snackbar(title: string, message: string, options: SnackbarOptions = {}) {
  const same = notices.find((notice) => notice.title === title && notice.message === message)
  if (same) dismiss(same)
  const notice = { id: Symbol(), title, message, ...options }
  notices.push(notice)
  clock.after(options.duration ?? 2000, () => dismiss(notice))
}

export const showToast = (message: string) => snackbar('提示', message)

export function dismiss(notice: Notice) {
  const index = notices.indexOf(notice)
  if (index >= 0) notices.splice(index, 1)
}
