import type { EntryOptions } from '../navigation/entry.ts'
import type { Content } from '../navigation/page.ts'
import { open } from '../navigation/stack.ts'
import ConfirmDialog from './ConfirmDialog.vue'
import DialogFrame from './DialogFrame.vue'

export interface DialogOptions extends EntryOptions {
  /** Stays when the user taps beside it. */
  isPersistent?: boolean
}

/** Shows the content in the middle of the screen and answers with what it emits with `close`. */
export function showDialog<R>(content: Content, { isPersistent, ...options }: DialogOptions = {}) {
  const { result } = open(content, options, { frame: DialogFrame, frameProps: { isPersistent } })
  return result as Promise<R | undefined>
}

export interface ConfirmOptions {
  confirm?: string
  /** An empty text leaves the button out. */
  cancel?: string
  isDangerous?: boolean
}

export async function confirm(
  title: string,
  content = '',
  { isPersistent, ...options }: ConfirmOptions & Pick<DialogOptions, 'isPersistent'> = {},
) {
  const answer = await showDialog<boolean>(ConfirmDialog, { props: { title, content, ...options }, isPersistent })
  return answer === true
}
