export interface SpeechToTextResult {
  /** The whole of what has been understood so far. */
  text: string
  /** The address of the recording. */
  url: string
  /**
   * The server has understood what it could. Without this in the last result nobody has listened yet:
   * the recording is on this phone, and the text may be missing.
   */
  end: boolean
}
