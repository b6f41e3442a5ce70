/*
 * Plays a phone that records one second of speech in three frames, once for each storage mode. The
 * key from the answer to the first frame has to go into the header of the others.
 */
import { expect, test } from 'vitest'
import { toUtf8 } from '#protocol/bytes.ts'
import { SpeechType } from '#protocol/speech.ts'
import { connect, core, type Json, logIn } from '../testing/open-core.ts'

test.each([
  ['kept as a sound file', 'cloud', 1],
  ['not kept', 'smart', 0],
])('speech is answered with a text and %s (%s)', async (_, storageMode, files) => {
  const phone = await logIn('13800000001')
  const { socket, messages } = connect(phone)
  socket.hear({ type: SpeechType.start, token: 1, payload: toUtf8(JSON.stringify({ sourceType: 'record', storageMode })) })
  const { channelKey } = messages[0]!.data as Json
  const header = toUtf8(JSON.stringify({ version: 1, channel_key: channelKey, timestamp: 0, extra: null }))
  const audio = new Uint8Array(32_000).fill(1)
  // The header's length takes four bytes, highest first; written into the last alone, it must stay
  // below 256.
  const payload = Buffer.concat([Uint8Array.of(0, 0, 0, header.length), header, audio])
  socket.hear({ type: SpeechType.audio, token: 2, payload })
  socket.hear({ type: SpeechType.end, token: 3, payload: payload.subarray(0, 4 + header.length) })
  // The first message gave the key, the second brings the text, which is worked out
  // asynchronously.
  await expect.poll(() => messages.length).toBe(2)
  const { text, end, url } = messages[1]!.data as Json
  expect([text, end]).toEqual(['（测试语音）收到一段 1.0 秒的录音。', true])
  const names = [...url.matchAll(/\/(\d+-\d+)\.wav\?b=1&duration=1000/g)].map(([, name]) => name as string)
  // 32,000 bytes of sound and 44 of wave header; without a file both lists are empty.
  expect(names.map((name) => core.findFile(name)!.length)).toEqual(Array(files).fill(32_044))
  expect(core.server.database.sql.get`SELECT count(*) AS count FROM file_parts`).toEqual({ count: files })
})
