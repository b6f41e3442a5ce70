import { debugLog } from '#app/base/log.ts'

/** Runs one pass at a time. Whoever asks during one gets another afterwards: it may have missed their change. */
export class Passes {
  private pass: () => Promise<unknown>
  private running?: Promise<void>
  private isWanted = false

  constructor(pass: () => Promise<unknown>) {
    this.pass = pass
  }

  get isRunning() {
    return this.running !== undefined
  }

  /** Ends when a pass that began after the call has ended. */
  run(): Promise<void> {
    this.isWanted = true
    return (this.running ??= this.runAll())
  }

  private async runAll() {
    while (this.isWanted) {
      this.isWanted = false
      await this.pass().catch((error) => debugLog('A sync pass failed', { error, tag: 'sync' }))
    }
    this.running = undefined
  }
}
