import { computed, onMounted, shallowRef } from 'vue'
import { painted } from '../frames.ts'

/** As many as a phone shows. */
const count = 3

/**
 * A list begins with its rows only once it has measured itself. Where their height is known, the first ones are drawn with
 * the list; those out of sight come when that is painted.
 */
export function useFirstRows(isHeightKnown: boolean, length: () => number) {
  const isPainted = shallowRef(false)
  onMounted(async () => {
    await painted()
    isPainted.value = true
  })
  const firstRows = computed(() => (isHeightKnown && !isPainted.value ? Array.from({ length: Math.min(count, length()) }, (_, row) => row) : []))
  return { isPainted, firstRows }
}
