import type { DbTags } from '#app/data/tag/db-tags.ts'

/** A topic was made or changed: its page is shown. */
export class EventThimbrelNotesAddPages {
  readonly tag: DbTags

  constructor(tag: DbTags) {
    this.tag = tag
  }
}
