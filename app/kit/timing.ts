import { computed, shallowRef, watchEffect } from 'vue'
import { clock } from '#app/base/clock.ts'

/** What is read is also read anew every second, as long as a timer runs. */
export function useTiming<T>(read: () => T, isRunning: () => boolean) {
  const seconds = shallowRef(0)
  watchEffect((onCleanup) => {
    if (isRunning()) onCleanup(clock.every(1000, () => seconds.value++))
  })
  return computed(() => {
    void seconds.value
    return read()
  })
}
