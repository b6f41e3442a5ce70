import { shallowReactive } from 'vue'
import type { EnumOf } from '#app/base/enums.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { Size } from '#app/kit/fingers/fingers.ts'
import { Gallery } from '../gallery.ts'

export const GalleryViewType = { SinglePhoto: 'SinglePhoto', MultiPhoto: 'MultiPhoto' } as const
export type GalleryViewType = EnumOf<typeof GalleryViewType>

/** The photos and films of one record: one after another, or all at once. */
export class RecordPhotos {
  readonly images: readonly string[]
  viewMode: GalleryViewType = GalleryViewType.SinglePhoto
  private readonly strip?: Gallery

  constructor({ voiceRecordContext: { images } }: DbMenstruation) {
    this.images = images
    if (images.length) this.strip = new Gallery(images)
    return shallowReactive(this)
  }

  /** Those that fingers leaf through. */
  get gallery() {
    return this.viewMode === GalleryViewType.SinglePhoto ? this.strip : undefined
  }

  fit(screen: Size) {
    this.strip?.fit(screen)
  }
}
