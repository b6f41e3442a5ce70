/** How much of the phone's photo library has been looked through; with 1 the index is in step with it. */
export class EventPhotoAnalyzerProgress {
  readonly progress: number

  constructor(progress: number) {
    this.progress = progress
  }
}
