import { shallowReactive } from 'vue'
import type { Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import type { Live } from '#app/store/live-query.ts'

/** One end of a list: where its further rows come from. */
export class MoreRows {
  state: 'waiting' | 'loading' | 'failed' | 'ended' = 'waiting'
  /** Stays while it is tried again. */
  hasFailed = false
  private readonly fetch: () => Promise<boolean>

  /** `fetch` adds the next rows to the list and answers whether there are still more. */
  constructor(fetch: () => Promise<boolean>) {
    this.fetch = fetch
    return shallowReactive(this)
  }

  /** Also what "try again" does. */
  async load() {
    if (this.state === 'loading' || this.state === 'ended') return
    this.state = 'loading'
    try {
      this.state = (await this.fetch()) ? 'waiting' : 'ended'
      this.hasFailed = false
    } catch (error) {
      debugLog('Further rows could not be loaded', { error, tag: 'MoreRows' })
      this.state = 'failed'
      this.hasFailed = true
    }
  }

  /** The reader is near this end. */
  approach() {
    if (this.state === 'waiting') void this.load()
  }
}

/** All rows of a live query, from now on: `new FollowedRows(() => query.live((rows) => (this.rows = rows)))`. */
export class FollowedRows extends MoreRows implements Disposable {
  private live?: Live

  constructor(follow: () => Live) {
    super(async () => {
      this.live?.()
      this.live = follow()
      await this.live.shown
      return false
    })
    void this.load()
  }

  /** Settles with the first answer. */
  get shown() {
    return this.live?.shown
  }

  dispose() {
    this.live?.()
  }
}
