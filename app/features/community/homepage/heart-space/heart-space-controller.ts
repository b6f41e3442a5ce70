import { clock, stopwatch } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { staticFile } from '#app/base/environment.ts'
import { BaseController } from '#app/kit/controller.ts'
import { haptics } from '#app/platform/haptics.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { AudioPlayer } from '#app/platform/player.ts'
import { easeInOut, timeOfProgress } from './ease.ts'
import type { Emotion } from './emotions.ts'

const length = 30_000
const frame = 16
/** From here on it goes on only for whoever has said how he feels. */
const question = timeOfProgress(0.585)

/** The introduction to the community, which runs by itself. */
export class HeartSpaceController extends BaseController {
  emotion?: Emotion
  /** It has stopped at the question. */
  isWaitingForEmotion = false
  isMusicOn = true
  /** The share of the whole time that has passed. */
  private time = 0
  private running?: Cancel
  private readonly player = new AudioPlayer({}, { isLooping: true, volume: 0.5 })

  override onInit() {
    this.own(() => this.player.release())
    this.own(lifecycle.onChange(() => this.followMusic()))
    this.run()
    return this.followMusic()
  }

  get progress() {
    return easeInOut(this.time)
  }

  get page() {
    return [0.3, 0.65].filter((start) => this.progress >= start).length
  }

  get canGoOn() {
    return this.isWaitingForEmotion && this.emotion !== undefined
  }

  chooseEmotion(emotion: Emotion) {
    this.emotion = emotion
    haptics.light()
  }

  /** Further after the question, out at the end. */
  goOn() {
    if (!this.canGoOn) return this.popAndBack()
    this.isWaitingForEmotion = false
    this.run()
  }

  toggleMusic() {
    this.isMusicOn = !this.isMusicOn
    return this.followMusic()
  }

  private run() {
    const [start, passed] = [this.time, stopwatch()]
    this.running = this.own(clock.every(frame, () => this.goTo(start + passed() / length)))
  }

  /** Much time may have passed since the last frame while the app was hidden. */
  private goTo(time: number) {
    this.isWaitingForEmotion = !this.emotion && time >= question
    this.time = Math.min(time, this.isWaitingForEmotion ? question : 1)
    if (this.isWaitingForEmotion || time >= 1) this.drop(this.running)
  }

  /** It sounds while the app is seen. Without it the introduction is silent. */
  private async followMusic() {
    if (!this.isMusicOn || lifecycle.value === 'paused') return this.player.pause()
    try {
      await this.player.play(staticFile('music/xinkong.mp3'))
    } catch (error) {
      this.isMusicOn = false
      debugLog('The music could not be played', { error, tag: 'heart-space' })
    }
  }
}
