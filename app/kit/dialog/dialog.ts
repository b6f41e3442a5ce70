import type { EntryOptions, Given } from '../navigation/entry.ts'
import { definePage, type AnswerOf, type ArgvOf, type Content } from '../navigation/page.ts'
import { open } from '../navigation/stack.ts'
import ConfirmDialog from './ConfirmDialog.vue'
import DialogFrame from './DialogFrame.vue'

export interface DialogChrome {
  /** Stays when the user taps beside it. */
  isPersistent?: boolean
}

interface DialogOptions extends EntryOptions, DialogChrome {}

/** Shows the content in the middle of the screen and answers with what it emits with `close`. */
export function showDialog<C extends Content>(content: C, ...[options]: Given<ArgvOf<C>, DialogOptions>) {
  const { isPersistent, ...rest }: DialogOptions = options ?? {}
  return open(content, rest, { frame: DialogFrame, frameProps: { isPersistent } }).result as Promise<AnswerOf<C> | undefined>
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
  { confirm, cancel, isDangerous, ...chrome }: ConfirmOptions & DialogChrome = {},
) {
  const props = { title, content, confirm, cancel, isDangerous }
  const answer = await showDialog(ConfirmDialog, { props, ...chrome })
  return answer === true
}

export interface TextQuestion {
  hint?: string
  initialText?: string
  maxLength?: number
  /** What its button says. */
  confirm?: string
  /** Also an empty text is an answer. */
  isOptional?: boolean
  /** Which keyboard the phone shows. */
  inputMode?: 'decimal'
  /** Gets what is typed at once. */
  hear?: (text: string) => void
}

const textDialog = definePage({ name: 'text-dialog', view: () => import('./TextDialog.vue') })

/** Answers with what the user has typed, without the spaces around it, or nothing when he doesn't confirm it. */
export const askForText = (title: string, question: TextQuestion = {}) =>
  showDialog(textDialog, { props: { title, ...question } })
