import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'

export interface SnackbarOptions {
  backgroundColor?: string
  /** Milliseconds. */
  duration?: number
  snackPosition?: 'top' | 'bottom'
}

export interface Notice extends SnackbarOptions {
  id: symbol
  title: string
  message: string
}

/** What is being told at this moment, oldest first. */
export const notices = shallowReactive<Notice[]>([])

export function snackbar(title: string, message: string, options: SnackbarOptions = {}) {
  const notice = { id: Symbol(), title, message, ...options }
  notices.push(notice)
  clock.after(options.duration ?? 2000, () => dismiss(notice))
}

export const showToast = (message: string) => snackbar('提示', message)

export function dismiss(notice: Notice) {
  const index = notices.indexOf(notice)
  if (index >= 0) notices.splice(index, 1)
}
