import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { DbTagType } from '#app/data/tag/tag-keys.ts'

export interface TopicEditing {
  /** A topic is a page of the notes; a user's tag only gathers photos. Without it a topic is meant. */
  tagType?: typeof DbTagType.userTheme | typeof DbTagType.userTags
  /** The one to edit. */
  tag?: DbTags
}
