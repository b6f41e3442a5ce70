import { fontRulesOf } from '#app/services/fonts/fonts.ts'
import { painted } from '../frames.ts'

/** No phone draws a picture with more pixels on one side. */
const longestSide = 16_000

/** A picture can't be touched: what asks for it has the attribute `data-touch`. */
function hideHints(drawn: Node) {
  if (drawn instanceof HTMLElement && drawn.dataset.touch !== undefined) drawn.style.visibility = 'hidden'
}

/** Draws the element as it is, once all pictures in it are there. */
export async function pictureOf(element: HTMLElement) {
  const [{ domToBlob }] = await Promise.all([
    import('modern-screenshot'),
    ...Array.from(element.querySelectorAll('img'), (image) => image.decode().catch(() => {})),
  ])
  await painted()
  const scale = Math.min(devicePixelRatio, longestSide / element.offsetHeight)
  const fonts = await fontRulesOf(element)
  const picture = await domToBlob(element, {
    scale,
    onCloneEachNode: hideHints,
    onCreateForeignObjectSvg: (svg) => addStyle(svg, fonts),
  })
  return new File([picture], 'screenshot.png', { type: picture.type })
}

/** Fonts that were loaded as bytes are in no style sheet, where they would be found. */
function addStyle(svg: SVGSVGElement, rules: string) {
  const style = document.createElementNS(svg.namespaceURI, 'style')
  style.append(rules)
  svg.prepend(style)
}
