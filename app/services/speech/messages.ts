/*
 * Turns the server's JSON about a recording into typed replies. SpeechLine compares their token
 * with those it got when sending, and so tells one recording's replies from another's. A field
 * that is missing or can't be read gets an empty default, so fields needn't be checked for
 * undefined.
 */
import { toBoolean, toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** The server is ready for the audio of a recording. */
export class AudioChannel {
  static readonly typeName = 'AudioChannel'
  token = 0
  channelKey = ''

  static fromJson({ token, channelKey }: JsonMap) {
    return Object.assign(new AudioChannel(), { token: toInteger(token) ?? 0, channelKey: toText(channelKey) ?? '' })
  }
}

/** What the server has understood so far. */
export class RecordResponse {
  static readonly typeName = 'RecordResponse'
  token = 0
  text = ''
  end = false
  url = ''

  static fromJson({ token, text, end, url }: JsonMap) {
    return Object.assign(new RecordResponse(), {
      token: toInteger(token) ?? 0,
      text: toText(text) ?? '',
      end: toBoolean(end) ?? false,
      url: toText(url) ?? '',
    })
  }
}

export class AudioError {
  static readonly typeName = 'AudioError'
  token = 0
  error = ''

  static fromJson({ token, error }: JsonMap) {
    return Object.assign(new AudioError(), { token: toInteger(token) ?? 0, error: toText(error) ?? '' })
  }
}

// Runs on import, so whoever imports one of these classes to listen for it has all three
// registered.
for (const type of [AudioChannel, RecordResponse, AudioError]) registerType(type)
