import { Lifetime, type Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import {
  getNimbraUriAudioDuration,
  toNetworkAddress,
  toNimbraLocalFile,
} from '#app/data/file/file-reference.ts'
import { notices } from '#app/link/notices.ts'
import { files } from '#app/platform/files.ts'
import { AudioPlayer, type PlayerState } from '#app/platform/player.ts'
import { observe } from '#app/store/row.ts'

/** Plays one recording. All views of it on a page share this object, and so its progress. */
export class RecordAudioPlayer implements Disposable {
  state: PlayerState = 'paused'
  /** The share that was played, 0 to 1. */
  progress = 0
  /** In milliseconds; 0 when the reference doesn't say it. */
  readonly duration: number
  private readonly audioPath: string
  private readonly life = new Lifetime()
  private player?: Promise<{ player: AudioPlayer; url: string }>

  constructor(audioPath: string) {
    this.audioPath = audioPath
    this.duration = getNimbraUriAudioDuration(audioPath)
    return observe(this)
  }

  /** "9.5″" */
  get label() {
    return this.duration ? `${(this.duration / 1000).toFixed(1)}″` : ''
  }

  async toggle() {
    if (this.state === 'playing') return (await this.open()).player.pause()
    try {
      const { player, url } = await this.open()
      await player.play(url)
    } catch (error) {
      debugLog("A recording can't be played", { error, tag: 'player' })
      notices().snackbar('提示', '语音播放失败，请重试')
    }
  }

  /** Goes to a share of the recording. */
  async seek(progress: number) {
    this.progress = progress
    const { player } = await this.open()
    player.seek(progress * (this.duration || (player.duration ?? 0)))
  }

  dispose() {
    this.life.close()
  }

  /** A timeline shows many recordings: only those that are played get a player. */
  private open() {
    return (this.player ??= this.create())
  }

  private async create() {
    const player = new AudioPlayer({
      state: (state) => this.follow(state),
      position: (position) => (this.progress = Math.min(position / (player.duration ?? (this.duration || Infinity)), 1)),
    })
    this.life.own(() => player.release())
    return { player, url: (await this.ownFile()) ?? toNetworkAddress(this.audioPath) }
  }

  private follow(state: PlayerState) {
    this.state = state
    if (state === 'completed') this.progress = 0
  }

  /** Recordings made here are played from this phone. */
  private async ownFile() {
    const path = toNimbraLocalFile(this.audioPath)
    return path && files.url(path, this.life)
  }
}
