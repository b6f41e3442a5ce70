/*
 * Sends finished recordings over the socket and resolves with the recognised text. Each request
 * waits in a queue for the one before it, then opens its own SpeechLine: a start packet goes out,
 * the server answers with a channel key, and the audio follows under that key. The first text,
 * error or socket status change settles the promise, and the line is closed either way.
 */
import { eventBus } from '#app/base/events.ts'
import { Lifetime } from '#app/base/lifetime.ts'
import { WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { SpeechType } from '#protocol/speech.ts'
import { bytesASecond, waveHeader } from '#protocol/wave.ts'
import { AudioChannel, AudioError, RecordResponse } from './messages.ts'
import { audioPacket, earlierPacket } from './packets.ts'
import { SpeechLine } from './speech-line.ts'

let last: Promise<unknown> = Promise.resolve()

/**
 * Has the server listen to what was said in private before, one recording after the other, and answers with the words. Fails with
 * what the user can be told.
 */
export function hearEarlier(recording: File): Promise<string> {
  const heard = last.then(() => hear(recording))
  // The queue goes on with a promise that can't reject; otherwise one failure would fail all later
  // recordings. The caller still gets the error through heard.
  last = heard.catch(() => {})
  return heard
}

async function hear(recording: File): Promise<string> {
  // Drops the header, taken to be as long as the one that waveHeader builds.
  const audio = new Uint8Array(await recording.arrayBuffer()).subarray(waveHeader(0).byteLength)
  const life = new Lifetime()
  const line = life.own(new SpeechLine())
  const answered = Promise.withResolvers<string>()
  line.hear(AudioChannel, ({ channelKey }) => {
    // If bytesASecond were 32000, 80000 bytes would go out as 32000, 32000 and 16000.
    for (let start = 0; start < audio.length; start += bytesASecond)
      line.send(audioPacket(channelKey, audio.subarray(start, start + bytesASecond)), SpeechType.audio)
    line.send(audioPacket(channelKey), SpeechType.end)
  })
  line.hear(RecordResponse, ({ text }) => answered.resolve(text))
  line.hear(AudioError, ({ error }) => answered.reject(new Error(error)))
  life.own(eventBus.on(WebSocketStatusChange, () => answered.reject(new Error('网络异常，请稍后再试'))))
  // Comes after the listeners are in place, so that no reply is missed.
  line.send(earlierPacket(), SpeechType.start)
  return answered.promise.finally(() => life.close())
}
