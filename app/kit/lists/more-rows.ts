import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'

/** One end of a list: where its further rows come from. */
export class MoreRows {
  state: 'waiting' | 'loading' | 'failed' | 'ended' = 'waiting'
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
    } catch (error) {
      debugLog('Further rows could not be loaded', { error, tag: 'MoreRows' })
      this.state = 'failed'
    }
  }

  /** The reader is near this end. */
  approach() {
    if (this.state === 'waiting') void this.load()
  }
}
