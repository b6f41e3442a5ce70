import type { Day } from '#app/base/time.ts'

/** A step in the story of a thing. */
export interface ItemStoryEntry {
  date: Day
  text: string
}

/** Something that is kept for what it reminds of. */
export interface ItemStory {
  name: string
  /** Addresses; the first one is the cover. */
  images: string[]
  acquiredDate: Day
  source: string
  description: string
  tags: string[]
  relatedPerson: string
  acquiredPlace: string
  entries: ItemStoryEntry[]
}
