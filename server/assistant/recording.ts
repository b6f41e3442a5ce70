import { toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { bases } from '#protocol/names.ts'
import { type SpeechFrame, SpeechType } from '#protocol/speech.ts'
import { saveFile } from '../files/file-parts.ts'
import { fromEpoch } from '../time.ts'
import { explain, refuseUnless } from '../refusal.ts'
import { type Connection, push } from '../socket/connection.ts'
import { commit } from '../sync/feed.ts'
import { newSecret, newUuid } from '../world.ts'
import { isPrivate, mindFor } from './mind.ts'

/** 16-bit samples, 16,000 a second, one channel. */
const bytesASecond = 32_000
export const longestRecording = 310 * bytesASecond
/** Phones wait ten seconds for what was said. */
const patience = 9000

export interface Recording {
  key: string
  /** Nobody but the speaker's phone keeps it: it is private, or said in a talk. */
  isPassing: boolean
  parts: Uint8Array[]
  length: number
}

/** One binary frame of hold-to-talk. What goes wrong ends the recording on the phone, with the text. */
export async function hear(connection: Connection, { type, token, payload }: SpeechFrame) {
  const { recording } = connection
  try {
    if (type === SpeechType.start) begin(connection, payload)
    else if (type === SpeechType.audio) add(connection, payload)
    else if (type === SpeechType.end) await finish(connection, token)
    else delete connection.recording
  } catch (error) {
    // The next one may have begun.
    if (connection.recording === recording) delete connection.recording
    push(connection, 'AudioError', { error: explain(error, 'recording', connection.server.world), token })
  }
}

function begin(connection: Connection, payload: Uint8Array) {
  const { sourceType, storageMode } = JSON.parse(new TextDecoder().decode(payload))
  refuseUnless(sourceType === 'record', '无法识别的录音')
  const key = newSecret(connection.server.world)
  connection.recording = { key, isPassing: isPrivate(storageMode), parts: [], length: 0 }
  push(connection, 'AudioChannel', { channelKey: key })
}

/** Before the audio come the length of a header and the header, which names the recording. */
function add({ recording }: Connection, payload: Uint8Array) {
  const headerLength = new DataView(payload.buffer, payload.byteOffset, payload.length).getUint32(0)
  const { channel_key } = JSON.parse(new TextDecoder().decode(payload.subarray(4, 4 + headerLength)))
  refuseUnless(recording && channel_key === recording.key, '录音已中断')
  const audio = payload.slice(4 + headerLength)
  recording.length += audio.length
  refuseUnless(recording.length <= longestRecording, '录音过长')
  recording.parts.push(audio)
}

/** What nobody could understand isn't kept here: its phone then makes a record of it without words. */
async function finish(connection: Connection, token: number) {
  const { recording } = connection
  refuseUnless(recording, '录音已中断')
  delete connection.recording
  const wave = Buffer.concat([waveHeader(recording.length), ...recording.parts])
  // Of what is said in a talk the user's calendars tell whether it is private.
  const mind = mindFor(connection, { mode: recording.isPassing ? undefined : 'cloud' })
  const test = `（测试语音）收到一段 ${(recording.length / bytesASecond).toFixed(1)} 秒的录音。`
  const text = mind.hear ? await mind.hear(connection, wave, patience) : test
  refuseUnless(text, '没有听清录音里的话')
  const url = recording.isPassing ? '' : keep(connection, wave, recording.length)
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

export function waveHeader(length: number) {
  const header = Buffer.from('RIFF    WAVEfmt                     data    ', 'latin1')
  header.writeUInt32LE(36 + length, 4)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(bytesASecond / 2, 24)
  header.writeUInt32LE(bytesASecond, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.writeUInt32LE(length, 40)
  return header
}
