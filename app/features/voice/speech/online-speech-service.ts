import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { Lifetime, type Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { isReadable, StorageMode } from '#app/data/record/storage-mode.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { AudioChannel, AudioError, RecordResponse } from '#app/services/speech/messages.ts'
import { audioPacket, startPacket } from '#app/services/speech/packets.ts'
import { SpeechLine } from '#app/services/speech/speech-line.ts'
import { SpeechType } from '#protocol/speech.ts'
import type { SpeechToTextResult } from './result.ts'
import { Spoken } from './spoken.ts'

/** Nothing is sent of recordings that are thrown away because they are shorter. */
const shortest = 2000
const pause = 10
const longestAnswer = 10_000

/**
 * One recording: it goes to the server while it is spoken, and the server tells what it understands. What may not leave
 * the phone is recorded as without network.
 */
export class OnlineSpeechService implements Disposable {
  readonly spoken = new Spoken()
  result?: SpeechToTextResult
  error = ''
  private readonly socket = WebSocketController.businessInstance
  private readonly life = new Lifetime()
  private readonly line = this.life.own(new SpeechLine())
  private readonly answered = Promise.withResolvers<SpeechToTextResult | undefined>()
  private started?: Promise<boolean>
  private channelKey?: string
  private sent = 0
  private isSending = false
  private isSpoken = false
  private isEnding = false
  private readonly mode: StorageMode
  private readonly isPassing: boolean

  constructor(mode: StorageMode = StorageMode.cloud, isPassing = false) {
    this.mode = mode
    this.isPassing = isPassing
    return shallowReactive(this)
  }

  /** Answers whether the microphone is open. */
  start() {
    return (this.started = this.open())
  }

  /** Answers with the last result; with nothing when the server can't be asked or isn't to be. */
  async stop(isCancel: boolean) {
    this.isEnding = !isCancel
    if (!(await this.started)) return undefined
    await this.spoken.stop()
    const result = isCancel ? this.discard() : await this.end()
    this.dispose()
    return result
  }

  /** Nobody waits any more. What was said to its end in passing is still understood: it lies nowhere else. */
  leave() {
    if (this.isPassing && this.isEnding) return
    void this.stop(true)
    this.dispose()
  }

  dispose() {
    this.life.close()
    this.channelKey = undefined
    this.answered.resolve(undefined)
  }

  private async open() {
    try {
      await this.spoken.start(() => this.send())
      this.listen()
      if (isReadable(this.mode) && !this.socket.isConnected) this.socket.requestReconnect()
      this.begin()
      return true
    } catch (error) {
      debugLog('The microphone does not open', { error, tag: 'voice' })
      return false
    }
  }

  private get isHeard() {
    return isReadable(this.mode) && this.socket.isConnected
  }

  private listen() {
    const { life, line } = this
    line.hear(AudioError, ({ error }) => this.fail(error))
    line.hear(RecordResponse, (reply) => this.receive(reply))
    line.hear(AudioChannel, ({ channelKey }) => this.follow(channelKey))
    life.own(eventBus.on(WebSocketStatusChange, () => this.begin()))
  }

  /** With the link the server forgets the recording: it gets all of it again. */
  private begin() {
    this.channelKey = undefined
    if (this.isSpoken) this.answered.resolve(undefined)
    else if (this.isHeard) this.line.send(startPacket(this.mode, this.isPassing), SpeechType.start)
  }

  private follow(channelKey: string) {
    this.channelKey = channelKey
    this.sent = 0
    void this.send()
  }

  private async send() {
    if (this.isSending) return
    this.isSending = true
    const { spoken } = this
    while (this.channelKey && spoken.duration >= shortest && this.sent < spoken.chunks.length) {
      this.post(SpeechType.audio, spoken.chunks[this.sent++])
      await clock.sleep(pause)
    }
    this.isSending = false
    if (this.channelKey && this.isSpoken) this.post(SpeechType.end)
  }

  private async end() {
    this.isSpoken = true
    if (!this.isHeard) return undefined
    void this.send()
    const unsent = this.spoken.chunks.length - this.sent
    return Promise.race([this.answered.promise, clock.sleep(longestAnswer + unsent * pause).then(() => undefined)])
  }

  private discard() {
    if (this.isHeard) this.post(SpeechType.discard)
    return undefined
  }

  private receive({ text, end, url }: RecordResponse) {
    this.result = { text, end, url }
    if (end) this.answered.resolve(this.result)
  }

  private fail(error: string) {
    debugLog('The server does not take the recording', { error, tag: 'voice' })
    this.error = error
    this.channelKey = undefined
    this.answered.resolve(undefined)
  }

  private post(type: SpeechType, audio?: Uint8Array) {
    this.line.send(audioPacket(this.channelKey ?? '', audio), type)
  }
}
