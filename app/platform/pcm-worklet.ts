/** Runs on the sound thread, which knows neither imports nor the page's types. */
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void

export type WorkletMessage = Uint8Array<ArrayBuffer> | 'end'

/** A tenth of a second. */
const chunkLength = 1600

/**
 * Gathers samples into chunks of 1600 and posts each as 3200 bytes. Any message from the page ends
 * it: the partly filled chunk goes out first, then 'end'.
 */
class PcmProcessor extends AudioWorkletProcessor {
  private chunk = new DataView(new ArrayBuffer(chunkLength * 2))
  private length = 0
  private isRunning = true

  constructor() {
    super()
    this.port.onmessage = () => this.end()
  }

  /**
   * An input without a channel counts as no samples.
   */
  process([[samples = new Float32Array()] = []]: Float32Array[][]) {
    for (const sample of samples) this.add(sample)
    return this.isRunning
  }

  private add(sample: number) {
    // Limited first, since 1.2 would otherwise wrap round to a negative number; 0.5 becomes 16383.
    this.chunk.setInt16(2 * this.length++, Math.max(-1, Math.min(sample, 1)) * 0x7fff, true)
    if (this.length === chunkLength) this.deliver()
  }

  private deliver() {
    // The slice is a copy, so refilling the buffer can't change what was sent.
    this.port.postMessage(new Uint8Array(this.chunk.buffer.slice(0, 2 * this.length)))
    this.length = 0
  }

  private end() {
    this.isRunning = false
    if (this.length) this.deliver()
    this.port.postMessage('end')
  }
}

registerProcessor('pcm', PcmProcessor)
