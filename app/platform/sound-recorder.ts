import { openMicrophone } from './microphone.ts'

export interface SoundHearer {
  /** What was recorded since the last piece. All pieces up to any moment can be played together. */
  onPiece(sound: Blob): void
  /** `inactive` also when the phone takes the microphone away. */
  onState(state: RecordingState): void
}

const pieceLength = 3000
const audioBitsPerSecond = 48_000

/** The first one plays everywhere, but not every browser can write it. */
const kinds = [
  { mimeType: 'audio/mp4;codecs=mp4a.40.2', fileExt: 'm4a' },
  { mimeType: 'audio/webm;codecs=opus', fileExt: 'weba' },
]

/** Records a sound of any length, which others keep as it comes. */
export class SoundRecorder {
  /** Without a dot. */
  readonly fileExt: string
  private readonly microphone: MediaStream
  private readonly context = new AudioContext()
  private readonly loudness = new AnalyserNode(this.context, { fftSize: 1024 })
  private readonly samples = new Float32Array(this.loudness.fftSize)
  private readonly recorder: MediaRecorder
  private readonly ended = Promise.withResolvers<void>()
  /** Seconds, up to the last change of state. */
  private recorded = 0
  private changedAt = 0
  private isRunning = false

  static async start(hearer: SoundHearer) {
    const microphone = await openMicrophone()
    try {
      return new SoundRecorder(microphone, hearer)
    } catch (error) {
      free(microphone)
      throw error
    }
  }

  private constructor(microphone: MediaStream, { onPiece, onState }: SoundHearer) {
    const { mimeType, fileExt } = kinds.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType))!
    this.fileExt = fileExt
    this.microphone = microphone
    this.context.createMediaStreamSource(microphone).connect(this.loudness)
    void this.context.resume()
    this.recorder = new MediaRecorder(microphone, { mimeType, audioBitsPerSecond })
    for (const change of ['start', 'pause', 'resume', 'stop'])
      this.recorder.addEventListener(change, () => {
        this.measure()
        onState(this.recorder.state)
      })
    this.recorder.addEventListener('dataavailable', ({ data }) => data.size && onPiece(data))
    this.recorder.addEventListener('stop', () => this.ended.resolve())
    this.recorder.start(pieceLength)
  }

  /** In milliseconds, without the pauses. The file itself often doesn't say it. */
  get length() {
    const running = this.isRunning ? this.context.currentTime - this.changedAt : 0
    return Math.round((this.recorded + running) * 1000)
  }

  /** How loud it is just now, from 0 to 1. */
  get level() {
    this.loudness.getFloatTimeDomainData(this.samples)
    return Math.max(...this.samples)
  }

  pause() {
    if (this.recorder.state === 'recording') this.recorder.pause()
  }

  resume() {
    if (this.recorder.state === 'paused') this.recorder.resume()
  }

  /** Delivers what was recorded since the last piece. */
  flush() {
    if (this.recorder.state !== 'inactive') this.recorder.requestData()
  }

  /** Ends when the last piece has been delivered and the microphone is free. */
  async stop() {
    try {
      if (this.recorder.state !== 'inactive') this.recorder.stop()
      await this.ended.promise
    } finally {
      free(this.microphone)
      if (this.context.state !== 'closed') await this.context.close()
    }
  }

  private measure() {
    const time = this.context.currentTime
    if (this.isRunning) this.recorded += time - this.changedAt
    this.isRunning = this.recorder.state === 'recording'
    this.changedAt = time
  }
}

function free(microphone: MediaStream) {
  for (const track of microphone.getTracks()) track.stop()
}
