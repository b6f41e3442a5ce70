import { watch } from 'vue'
import { findNewMode } from './known-modes.ts'

let isTelling = false

/** Whoever writes in a calendar learns who will see it from now on, also when somebody else has decided it. */
export const start = () => watch(findNewMode, tellAll, { immediate: true })

/** One after another, also those that come while the user reads. */
async function tellAll() {
  if (isTelling || !findNewMode()) return
  isTelling = true
  try {
    const { tellMode } = await import('./tell-mode.ts')
    for (let member = findNewMode(); member; member = findNewMode()) await tellMode(member)
  } finally {
    isTelling = false
  }
}
