import { toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { bases } from '#protocol/names.ts'
import { type SpeechFrame, SpeechType } from '#protocol/speech.ts'
import { bytesASecond, waveHeader } from '#protocol/wave.ts'
import { saveFile } from '../files/file-parts.ts'
import { fromEpoch } from '../time.ts'
import { explain, refuseUnless } from '../refusal.ts'
import { type Connection, push } from '../socket/connection.ts'
import { commit } from '../sync/feed.ts'
import { newSecret, newUuid } from '../world.ts'
import { isPrivate, mindFor } from './mind.ts'

export const longestRecording = 310 * bytesASecond
/** Phones wait ten seconds for what was said, but longer for what was said before. */
const [patience, longestPatience] = [9000, 120_000]
/** Also empty ones take room. Phones send ten in a second. */
const mostParts = 10_000
/** One that was said before may be on its way while the user speaks. */
const recordingsAtOnce = 2

export interface Recording {
  mode: string
  /** Nobody keeps it: it was said in a talk. */
  isPassing: boolean
  /** It was said before, in private. */
  isEarlier: boolean
  parts: Uint8Array[]
  length: number
}

/** One binary frame of hold-to-talk. What goes wrong ends the recording on the phone, with the text. */
export async function hear(connection: Connection, { type, token, payload }: SpeechFrame) {
  try {
    if (type === SpeechType.start) return begin(connection, payload, token)
    const { key, audio } = readAudio(payload)
    const recording = connection.recordings.get(key)
    if (type !== SpeechType.audio) connection.recordings.delete(key)
    if (type === SpeechType.discard) return
    refuseUnless(recording, '录音已中断')
    if (type === SpeechType.audio) add(recording, audio)
    else await finish(connection, recording, token)
  } catch (error) {
    push(connection, 'AudioError', { error: explain(error, 'recording', connection.server.world), token })
  }
}

function begin(connection: Connection, payload: Uint8Array, token: number) {
  const { recordings, server } = connection
  const { sourceType, storageMode: mode = 'cloud', isPassing = false, isEarlier = false } = JSON.parse(new TextDecoder().decode(payload))
  refuseUnless(sourceType === 'record', '无法识别的录音')
  const key = newSecret(server.world)
  recordings.set(key, { mode, isPassing, isEarlier, parts: [], length: 0 })
  const [oldest] = recordings.keys()
  if (recordings.size > recordingsAtOnce) recordings.delete(oldest!)
  push(connection, 'AudioChannel', { channelKey: key, token })
}

/** Before the audio come the length of a header and the header, which names the recording. */
function readAudio(payload: Uint8Array) {
  const headerLength = new DataView(payload.buffer, payload.byteOffset, payload.length).getUint32(0)
  const { channel_key } = JSON.parse(new TextDecoder().decode(payload.subarray(4, 4 + headerLength)))
  return { key: String(channel_key), audio: payload.slice(4 + headerLength) }
}

function add(recording: Recording, audio: Uint8Array) {
  recording.length += audio.length
  refuseUnless(recording.length <= longestRecording && recording.parts.length < mostParts, '录音过长')
  recording.parts.push(audio)
}

/** What nobody could understand isn't kept here: its phone then makes a record of it without words. */
async function finish(connection: Connection, recording: Recording, token: number) {
  const wave = Buffer.concat([waveHeader(recording.length), ...recording.parts])
  const { mode, isPassing, isEarlier } = recording
  const mind = mindFor(connection, { mode })
  const test = `（测试语音）收到一段 ${(recording.length / bytesASecond).toFixed(1)} 秒的录音。`
  const text = mind.hear ? await mind.hear(connection, wave, isEarlier ? longestPatience : patience) : test
  refuseUnless(text, '没有听清录音里的话')
  const url = isPassing || isPrivate(mode) ? '' : keep(connection, wave, recording.length)
  push(connection, 'RecordResponse', { token, text, end: true, url })
}

/** "b=1" tells the phone that the file needs no upload. */
function keep({ server, userId, device, origin }: Connection, wave: Buffer, length: number) {
  const number = newUuid(server.world)
  commit(server, device.id, () => saveFile(server, { userId, number }, wave))
  const month = toBase64url(toUtf8(fromEpoch(server.world.now()).slice(0, 7)))
  const duration = Math.round((length / bytesASecond) * 1000)
  const address = `${origin}${bases.download}/record/${month}/${userId}-${number}.wav`
  return `${address}?b=1&duration=${duration}&file_size=${wave.length}`
}
