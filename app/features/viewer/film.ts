import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'
import { durationOf } from '#app/platform/media-duration.ts'
import { soundAlone } from '#app/platform/player.ts'
import type { Size } from './zoom.ts'

const changes = ['loadeddata', 'durationchange', 'timeupdate', 'seeking', 'playing', 'pause'] as const

/** What a page shows of a film that plays. Times are milliseconds. */
export class Film {
  isReady = false
  isPlaying = false
  /** Its picture has been seen, and stays when it pauses. */
  isShown = false
  position = 0
  duration = 0
  size?: Size
  private video?: HTMLVideoElement

  constructor() {
    return shallowReactive(this)
  }

  attach(video: HTMLVideoElement) {
    this.video = video
    for (const type of changes) video.addEventListener(type, () => this.follow(video))
    video.addEventListener('loadeddata', () => this.play(), { once: true })
    video.addEventListener('error', () => {
      if (this.video) debugLog('A film could not be played', { error: video.error, tag: 'viewer' })
    })
  }

  /** The browser keeps a film's memory until its address is taken away. */
  release() {
    const { video } = this
    this.video = undefined
    Object.assign(this, { isReady: false, isPlaying: false, isShown: false, position: 0 })
    video?.pause()
    video?.removeAttribute('src')
    video?.load()
  }

  async play() {
    const { video } = this
    if (!video || !this.isReady) return
    soundAlone(video)
    try {
      await video.play()
    } catch (error) {
      if ((error as Error).name !== 'AbortError') debugLog('A film did not start', { error, tag: 'viewer' })
    }
  }

  pause() {
    this.video?.pause()
  }

  seek(position: number) {
    if (this.video) this.video.currentTime = position / 1000
  }

  private follow(video: HTMLVideoElement) {
    if (this.video !== video) return
    this.isReady = video.readyState >= video.HAVE_CURRENT_DATA || this.isReady
    this.isPlaying = !video.paused
    this.position = video.currentTime * 1000
    this.duration = durationOf(video) ?? 0
    this.size = { width: video.videoWidth, height: video.videoHeight }
    this.isShown ||= this.isPlaying && video.currentTime > 0
  }
}
