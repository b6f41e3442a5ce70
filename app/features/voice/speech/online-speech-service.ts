import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { Lifetime, type Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { SpeechType } from '#protocol/speech.ts'
import { AudioChannel, AudioError, RecordResponse } from './messages.ts'
import { audioPacket, startPacket } from './packets.ts'
import type { SpeechToTextResult } from './result.ts'
import type { Spoken } from './spoken.ts'

/** Shorter recordings are thrown away: nothing of them is sent. */
const shortest = 2000
const pause = 10
const longestAnswer = 10_000

/** Sends a recording while it is spoken and hears what the server understands. */
export class OnlineSpeechService implements Disposable {
  private readonly socket = WebSocketController.businessInstance
  private readonly life = new Lifetime()
  private readonly answered = Promise.withResolvers<SpeechToTextResult | undefined>()
  private readonly spoken: Spoken
  private readonly hear: (result: SpeechToTextResult) => void
  private channelKey?: string
  private sent = 0
  private isSending = false
  private isSpoken = false

  constructor(spoken: Spoken, hear: (result: SpeechToTextResult) => void) {
    this.spoken = spoken
    this.hear = hear
    const { life, socket } = this
    life.own(socket.addListener(AudioError, ({ error }: AudioError) => this.fail(error)))
    life.own(socket.addListener(RecordResponse, (reply: RecordResponse) => this.receive(reply)))
    life.own(socket.addListener(AudioChannel, ({ channelKey }: AudioChannel) => this.open(channelKey)))
    life.own(eventBus.on(WebSocketStatusChange, () => this.begin()))
    this.begin()
  }

  /** Chunks wait until the recording is sure to be kept, and then follow one another. */
  async send() {
    if (this.isSending) return
    this.isSending = true
    while (this.channelKey && this.spoken.duration >= shortest && this.sent < this.spoken.chunks.length) {
      this.post(SpeechType.audio, this.spoken.chunks[this.sent++])
      await clock.sleep(pause)
    }
    this.isSending = false
    if (this.channelKey && this.isSpoken) this.post(SpeechType.end)
  }

  /** Everything has been said. Answers with nothing when the server can't be asked. */
  async end() {
    this.isSpoken = true
    if (!this.socket.isConnected) return undefined
    void this.send()
    const unsent = this.spoken.chunks.length - this.sent
    return Promise.race([this.answered.promise, clock.sleep(longestAnswer + unsent * pause).then(() => undefined)])
  }

  discard() {
    if (this.socket.isConnected) this.post(SpeechType.discard)
  }

  dispose() {
    this.life.close()
    this.channelKey = undefined
    this.answered.resolve(undefined)
  }

  /** Whenever the link breaks, the server forgets the recording. */
  private begin() {
    this.channelKey = undefined
    if (this.isSpoken) this.answered.resolve(undefined)
    else if (this.socket.isConnected) this.socket.sendRaw(startPacket(), SpeechType.start)
    else this.socket.requestReconnect()
  }

  private open(channelKey: string) {
    this.channelKey = channelKey
    this.sent = 0
    void this.send()
  }

  /** An end that comes while the user still speaks belongs to an earlier recording. */
  private receive({ text, end, url }: RecordResponse) {
    if (end && !this.isSpoken) return
    this.hear({ text, end, url })
    if (end) this.answered.resolve({ text, end, url })
  }

  private fail(error: string) {
    debugLog('The server does not take the recording', { error, tag: 'voice' })
    this.channelKey = undefined
    this.answered.resolve(undefined)
  }

  private post(type: SpeechType, audio?: Uint8Array) {
    this.socket.sendRaw(audioPacket(this.channelKey ?? '', audio), type)
  }
}
