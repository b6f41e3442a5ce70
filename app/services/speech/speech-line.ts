import { Lifetime, type Disposable } from '#app/base/lifetime.ts'
import type { NamedType } from '#app/base/types.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import type { SpeechType } from '#protocol/speech.ts'

/** What one recording tells the server, and what it hears from there: another one may be on its way at the same time. */
export class SpeechLine implements Disposable {
  private readonly tokens = new Set<number>()
  private readonly life = new Lifetime()
  private readonly socket = WebSocketController.businessInstance

  send(payload: Uint8Array, type: SpeechType) {
    this.tokens.add(this.socket.sendRaw(payload, type))
  }

  hear<Reply extends { token: number }>(type: NamedType<Reply>, hear: (reply: Reply) => unknown) {
    this.life.own(this.socket.addListener(type, (reply) => this.tokens.has(reply.token) && hear(reply)))
  }

  dispose() {
    this.life.close()
  }
}
