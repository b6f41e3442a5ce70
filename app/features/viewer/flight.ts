/*
 * Animates the viewer's opening and closing. Both ways share one far keyframe from away(): the
 * thumbnail's place, or a slight shrink and fade. The surrounding parts fade alongside, and only
 * the slides' animation is awaited.
 */
import { animate } from '#app/kit/motion.ts'
import type { Gallery } from './gallery.ts'
import type { Viewed } from './slide.ts'

/** The small picture on the page below that belongs to a photo. */
type ThumbnailOf = (of: never, index: number) => Element | null | undefined

const here: Keyframe = { transform: 'none', clipPath: 'inset(0)', opacity: 1 }
const faded: Keyframe = { transform: 'scale(0.95)', clipPath: 'inset(0)', opacity: 0 }

/** A photo grows out of its thumbnail and goes back to it. Without one it fades in and out. */
export class Flight {
  /** None while several photos are shown at once. */
  gallery?: Gallery
  private readonly thumbnailOf?: ThumbnailOf

  constructor(thumbnailOf?: ThumbnailOf) {
    this.thumbnailOf = thumbnailOf
  }

  async enter(viewer: Element) {
    const { around, slides } = partsOf(viewer)
    for (const part of around) animate(part, { opacity: 0 }, { opacity: 1 }, 300)
    await animate(slides, this.away(), here, 300)
  }

  async leave(viewer: Element) {
    const { around, slides } = partsOf(viewer)
    // Starts from the inline opacity the part has now; an empty one counts as 1.
    for (const part of around) animate(part, { opacity: part.style.opacity || 1 }, { opacity: 0 }, 250)
    await animate(slides, { ...here, transform: slides.style.transform }, this.away(), 250)
  }

  private away(): Keyframe {
    if (!this.gallery) return faded
    const { current, slides, screen } = this.gallery
    const place = this.thumbnailOf?.(current.of as Viewed as never, slides.index)?.getBoundingClientRect()
    // A zoomed photo, or a thumbnail without width or out of the window, has no place to fly to.
    if (!place?.width || !current.zoom.isInitial || !isInside(place)) return faded
    const { width, height } = current.zoom.fitted
    const scale = Math.max(place.width / width, place.height / height)
    const x = place.x + place.width / 2 - screen.width / 2
    const y = place.y + place.height / 2 - screen.height / 2
    // What is cut off, measured before scaling. On a 400 x 800 screen a photo fitted to 400 x 300
    // and a 100 x 100 thumbnail give scale 1/3, side 100 and end 500, leaving a 300 x 300 window
    // that shrinks to 100 x 100.
    const [side, end] = [screen.width - place.width / scale, screen.height - place.height / scale]
    return { transform: `translate(${x}px, ${y}px) scale(${scale})`, clipPath: `inset(${end / 2}px ${side / 2}px)` }
  }
}

const partsOf = (viewer: Element) => {
  // Relies on the order of the viewer's markup: barrier first, slides second, then the bars.
  const [barrier, slides, ...bars] = viewer.firstElementChild!.children as unknown as HTMLElement[]
  return { around: [barrier!, ...bars], slides: slides! }
}

const isInside = ({ left, right, top, bottom }: DOMRect) =>
  right > 0 && left < innerWidth && bottom > 0 && top < innerHeight
