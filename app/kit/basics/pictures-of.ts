import { fontRulesOf } from '#app/services/fonts/fonts.ts'
import { painted } from '../frames.ts'

/** No phone draws a picture with more pixels on one side. */
const longestSide = 16_000

/** Draws the element as it is, once all pictures in it are there: in several pictures where one would be too long. */
export async function picturesOf(element: HTMLElement) {
  const images = Array.from(element.querySelectorAll('img'), (image) => image.decode().catch(() => {}))
  const [{ domToBlob }] = await Promise.all([import('modern-screenshot'), ...images])
  await painted()
  const fonts = await fontRulesOf(element)
  const pictures: File[] = []
  let start = 0
  for (const end of endsOf(element, longestSide / devicePixelRatio)) {
    const picture = await domToBlob(element, {
      scale: devicePixelRatio,
      height: end - start,
      style: { height: `${element.offsetHeight}px`, translate: `0 ${-start}px` },
      onCloneEachNode: hideHints,
      onCreateForeignObjectSvg: (svg) => addStyle(svg, fonts),
    })
    pictures.push(new File([picture], `screenshot${pictures.length || ''}.png`, { type: picture.type }))
    start = end
  }
  return pictures
}

/** How far down each picture reaches, none of them higher than this. A line or a photo that would be cut begins the next one. */
function endsOf(element: HTMLElement, highest: number) {
  const { top, height } = element.getBoundingClientRect()
  const text = document.createRange()
  text.selectNodeContents(element)
  const images = Array.from(element.querySelectorAll('img'), (image) => image.getBoundingClientRect())
  const whole = [...text.getClientRects(), ...images].filter((box) => box.height < highest / 2)
  const ends: number[] = []
  let end = 0
  while (height - end > highest) {
    const edge = top + end + highest
    const cut = whole.filter((box) => box.top < edge && box.bottom > edge)
    end = Math.min(edge, ...cut.map((box) => box.top)) - top
    ends.push(end)
  }
  return [...ends, height]
}

/** A picture can't be touched: what asks for it has the attribute `data-touch`. */
function hideHints(drawn: Node) {
  if (drawn instanceof HTMLElement && drawn.dataset.touch !== undefined) drawn.style.visibility = 'hidden'
}

/** Fonts that were loaded as bytes are in no style sheet, where they would be found. */
function addStyle(svg: SVGSVGElement, rules: string) {
  const style = document.createElementNS(svg.namespaceURI, 'style')
  style.append(rules)
  svg.prepend(style)
}
