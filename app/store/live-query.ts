import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { connection } from './connection.ts'

export interface Live extends Cancel {
  /** Settles with the first run. */
  readonly shown: Promise<void>
}

/**
 * Shows what `run` finds, now and whenever one of the collections changes. Changes that come during a run
 * are answered by one further run, and nothing is shown once it is cancelled.
 */
export function liveQuery<T>(
  collections: readonly { name: string }[],
  run: () => Promise<T>,
  show: (result: T) => unknown,
): Live {
  const shown = Promise.withResolvers<void>()
  // Not everybody asks.
  shown.promise.catch(() => {})
  const state = { isRunning: false, isOutdated: false, isCancelled: false }

  async function refresh() {
    state.isOutdated = true
    if (state.isRunning) return
    state.isRunning = true
    while (state.isOutdated && !state.isCancelled) {
      state.isOutdated = false
      await runOnce()
    }
    state.isRunning = false
  }

  async function runOnce() {
    try {
      const result = await run()
      if (state.isCancelled) return
      await show(result)
      shown.resolve()
    } catch (error) {
      if (state.isCancelled) return
      debugLog('A live query failed', { error, tag: 'store' })
      shown.reject(error)
    }
  }

  const watches = collections.map(({ name }) => connection().watch(name, refresh))
  void refresh()
  function cancel() {
    state.isCancelled = true
    for (const cancel of watches) cancel()
  }
  return Object.assign(cancel, { shown: shown.promise })
}
