import type { SpeechToTextResult } from './speech/result.ts'

/** What the page around the talk button learns of it, and decides. */
export interface VoiceListenerCallback {
  onStartRecord?(): unknown
  /** Whether letting go at this point of the screen throws the recording away; without it, that is so beside the button. */
  onVoicePressBoundaryCheck?(position: { x: number; y: number }): boolean
  onStopRecord?(): unknown
  /** All that was recorded, before the server is asked what it means. */
  onSpoken?(recording: File): unknown
  onSendRecord?(result: SpeechToTextResult): unknown
}
