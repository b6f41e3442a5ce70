import type { Component } from 'vue'
import type { EntryOptions, Given } from '../navigation/entry.ts'
import type { AnswerOf, ArgvOf, Content } from '../navigation/page.ts'
import { open } from '../navigation/stack.ts'
import SheetFrame from './SheetFrame.vue'

export interface SheetChrome {
  title?: string | Component
  /** Stands at the right of the header. */
  actionsBuilder?: Component
  /** Stands in the sheet's top right corner. */
  trailing?: Component
  backgroundColor?: string
  /** That of the page below, where it doesn't follow the phone. */
  theme?: 'light' | 'dark'
  /** Closes by being drawn down, unless this is false. */
  enableDrag?: boolean
  showHandbar?: boolean
  /** The page below isn't dimmed: it shows at once what is chosen. */
  isClear?: boolean
}

interface SheetOptions extends EntryOptions, SheetChrome {
  /** Waits until the sheets queued before it have been closed. */
  useQueue?: boolean
}

let lastInQueue: Promise<unknown> = Promise.resolve()

/** Draws the content up from below and answers with what it emits with `close`. */
export function showPlatformModalBottomSheet<C extends Content>(
  content: C,
  ...[options]: Given<ArgvOf<C>, SheetOptions>
) {
  const { useQueue, prevController, arguments: given, argv, props, ...frameProps }: SheetOptions = options ?? {}
  const show = () =>
    open(content, { prevController, arguments: given, argv, props }, { frame: SheetFrame, frameProps }).result
  const result = useQueue ? lastInQueue.then(show) : show()
  if (useQueue) lastInQueue = result.catch(() => {})
  return result as Promise<AnswerOf<C> | undefined>
}
