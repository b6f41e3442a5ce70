import { clock } from './clock.ts'

/** The first call of a burst runs, once the time has passed; calls until its end are dropped. */
export class OnceRun {
  private isPending = false

  async run(callback: () => unknown, { blockDuration = 3000 } = {}) {
    if (this.isPending) return
    this.isPending = true
    try {
      await clock.sleep(blockDuration)
      await callback()
    } finally {
      this.isPending = false
    }
  }
}
