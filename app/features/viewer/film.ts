import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import type { Size } from '#app/kit/fingers/fingers.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { durationOf } from '#app/platform/media-duration.ts'
import { soundAlone } from '#app/platform/player.ts'

const changes = ['loadeddata', 'durationchange', 'timeupdate', 'seeking', 'playing', 'pause'] as const

/** What a page shows of a film that plays, and the place where it goes on when its player comes back. Times are milliseconds. */
export class Film {
  /** False for one that waits until it is asked for. */
  startsAlone = true
  isReady = false
  isPlaying = false
  isOver = false
  /** Its picture has been seen, and stays when it pauses. */
  isShown = false
  position = 0
  duration = 0
  size?: Size
  private video?: HTMLVideoElement
  private unfollowApp: Cancel = () => {}

  constructor() {
    return shallowReactive(this)
  }

  attach(video: HTMLVideoElement) {
    this.video = video
    video.currentTime = this.position / 1000
    this.unfollowApp = lifecycle.onChange((state) => state === 'paused' && this.pause())
    for (const type of changes) video.addEventListener(type, () => this.follow(video))
    video.addEventListener('loadeddata', () => this.startsAlone && this.play(), { once: true })
    video.addEventListener('error', () => {
      if (this.video) debugLog('A film could not be played', { error: video.error, tag: 'viewer' })
    })
  }

  /** The browser keeps a film's memory until its address is taken away. */
  release() {
    const { video } = this
    this.video = undefined
    this.unfollowApp()
    if (this.isOver) this.position = 0
    Object.assign(this, { isReady: false, isPlaying: false, isOver: false, isShown: false })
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

  toggle() {
    if (this.video?.error) showToast('影片暂时无法播放')
    else if (this.isPlaying) this.pause()
    else void this.play()
  }

  seek(position: number) {
    this.position = position
    if (this.video) this.video.currentTime = position / 1000
  }

  /** Its still takes its place again. */
  rewind() {
    this.pause()
    this.seek(0)
    this.isShown = false
  }

  private follow(video: HTMLVideoElement) {
    if (this.video !== video) return
    this.isReady = video.readyState >= video.HAVE_CURRENT_DATA || this.isReady
    this.isPlaying = !video.paused
    this.isOver = video.ended
    this.position = video.currentTime * 1000
    this.duration = durationOf(video) ?? 0
    this.size = { width: video.videoWidth, height: video.videoHeight }
    this.isShown ||= this.isPlaying && video.currentTime > 0
  }
}
