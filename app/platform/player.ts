export type PlayerState = 'stopped' | 'playing' | 'paused' | 'completed'

interface PlayerHearer {
  state?(state: PlayerState): void
  /** Where the sound is, in milliseconds. */
  position?(position: number): void
}

let sounding: HTMLMediaElement | undefined

/** Only one thing sounds: whoever starts, a film too, calls this first and so pauses the other. */
export function soundAlone(media: HTMLMediaElement) {
  if (sounding !== media) sounding?.pause()
  sounding = media
}

/** What the user can't see shall not be heard. */
export const pauseSound = () => sounding?.pause()

interface PlayerOptions {
  /** Begins again after its end. */
  isLooping?: boolean
  /** From 0 to 1. */
  volume?: number
}

export class AudioPlayer {
  state: PlayerState = 'stopped'
  private readonly hearer: PlayerHearer
  private readonly sound = new Audio()

  constructor(hearer: PlayerHearer = {}, { isLooping = false, volume = 1 }: PlayerOptions = {}) {
    this.hearer = hearer
    Object.assign(this.sound, { loop: isLooping, volume })
    this.sound.addEventListener('playing', () => this.enter('playing'))
    this.sound.addEventListener('pause', () => this.onPause())
    this.sound.addEventListener('timeupdate', () => hearer.position?.(this.sound.currentTime * 1000))
  }

  /** Goes on from where it stands, or from the start after the end. Fails when it can't be played. */
  async play(url: string) {
    soundAlone(this.sound)
    if (this.sound.src !== new URL(url, document.baseURI).href) this.sound.src = url
    await unlessPaused(this.sound.play())
  }

  pause() {
    this.sound.pause()
  }

  stop() {
    this.enter('stopped')
    this.sound.pause()
    this.seek(0)
  }

  seek(position: number) {
    this.sound.currentTime = position / 1000
  }

  /** In milliseconds; unknown until the sound has begun to load. */
  get duration() {
    return Number.isFinite(this.sound.duration) ? this.sound.duration * 1000 : undefined
  }

  release() {
    this.state = 'stopped'
    this.sound.pause()
    this.sound.removeAttribute('src')
    this.sound.load()
  }

  /** The browser tells of a stop too, and late. */
  private onPause() {
    if (this.state !== 'stopped') this.enter(this.sound.ended ? 'completed' : 'paused')
  }

  private enter(state: PlayerState) {
    this.state = state
    this.hearer.state?.(state)
  }
}

/** The browser calls a start that was paused before it sounded a failure. */
async function unlessPaused(start: Promise<void>) {
  try {
    await start
  } catch (error) {
    if ((error as Error).name !== 'AbortError') throw error
  }
}
