import { assets } from '#app/kit/assets.ts'

/** Stays drawn for as long as it is kept. */
let arrow: HTMLImageElement

/** The first page that opens shows its way back at once. */
export function drawArrow() {
  arrow = new Image()
  arrow.crossOrigin = 'anonymous'
  arrow.src = assets.duskleaf.icon_back.url
}
