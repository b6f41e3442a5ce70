import { debugLog } from '#app/base/log.ts'

/** What services and features begin by themselves once the first page is there. */
const beginnings = import.meta.glob<() => unknown>(['../services/*/start-later.ts', '../features/*/start-later.ts'], {
  eager: true,
  import: 'start',
})

export const beginLater = () => Promise.all(Object.values(beginnings).map(beginAlone))

/** One that fails stops no other. */
async function beginAlone(begin: () => unknown) {
  try {
    await begin()
  } catch (error) {
    debugLog('Not everything could begin', { error, tag: 'start' })
  }
}
