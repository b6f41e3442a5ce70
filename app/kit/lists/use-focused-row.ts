import { computed, shallowRef } from 'vue'
import type { RowKey } from './row-keys.ts'

/** Knows the row that the keyboard was last in: it must stay, and so must those one step away, however far off. */
export function useFocusedRow(keys: () => readonly RowKey[]) {
  const focused = shallowRef<RowKey>()

  function noteFocus({ target }: FocusEvent) {
    const position = (target as Element).closest('[aria-posinset]')?.getAttribute('aria-posinset')
    focused.value = position ? keys()[Number(position) - 1] : undefined
  }

  const staying = computed(() => {
    const index = focused.value === undefined ? -1 : keys().indexOf(focused.value)
    return index < 0 ? [] : [index - 1, index, index + 1].filter((near) => near >= 0 && near < keys().length)
  })

  return { noteFocus, staying }
}
