import { onScopeDispose, shallowRef, watch } from 'vue'
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'

const pace = 100
const characters = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/**
 * Types what comes while somebody writes, one character at a time as people see them, and goes on to the end when
 * he has finished. What stood there before is shown at once.
 */
export function useTyping(text: () => string, isWriting: () => boolean) {
  const shown = shallowRef(text())
  let cancel: Cancel | undefined

  function type() {
    const whole = text()
    const next = characters.segment(whole).containing(shown.value.length)
    shown.value = next ? whole.slice(0, next.index + next.segment.length) : whole
    cancel = next && clock.after(pace, type)
  }

  watch([text, isWriting], (_, [, wasWriting]) => {
    if (wasWriting) cancel ??= clock.after(pace, type)
    else if (!cancel) shown.value = text()
  })
  onScopeDispose(() => cancel?.())
  return shown
}
