import type { Bytes } from '#protocol/bytes.ts'
import type { SpeechToTextResult } from './speech/result.ts'

/** What the page around the talk button learns of it, and decides. */
export interface VoiceListenerCallback {
  onStartRecord?(): unknown
  /** Whether letting go at this point of the screen throws the recording away; without it, that is so beside the button. */
  onVoicePressBoundaryCheck?(position: { x: number; y: number }): boolean
  onStopRecord?(): unknown
  /** All that was recorded so far; told again and again until the server is asked what it means. */
  onHeard?(pieces: readonly Bytes[]): unknown
  /** The recording is thrown away. */
  onDropRecord?(): unknown
  onSendRecord?(result: SpeechToTextResult): unknown
  /** The recording can't be kept now, as on a full phone. */
  onFailRecord?(): unknown
}
