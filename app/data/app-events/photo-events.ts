/** How much of the phone's photo library has been looked through, 0 to 1. */
export class EventPhotoAnalyzerProgress {
  readonly progress: number

  constructor(progress: number) {
    this.progress = progress
  }
}
