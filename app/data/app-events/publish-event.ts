/** What the user wanted is done: pages that were only opened for it close themselves. */
export class PublishEvent {
  readonly isPublished: boolean

  constructor(isPublished = true) {
    this.isPublished = isPublished
  }
}
