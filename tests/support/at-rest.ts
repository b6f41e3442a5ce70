import type { Page } from 'playwright-core'

/** Waits until nothing on the screen has moved for some frames, however long those take. A busy ring may go on, and so may decorations. */
export const atRest = (page: Page) =>
  page.evaluate(async () => {
    const placeOf = (element: Element) => Object.values(element.getBoundingClientRect().toJSON())
    const places = () => [...document.querySelectorAll('body :not([role=progressbar], [aria-hidden=true] *)')].map(placeOf).join()
    for (let last = '', stillFrames = 0; stillFrames < 6; ) {
      await new Promise(requestAnimationFrame)
      const now = places()
      stillFrames = now === last ? stillFrames + 1 : 0
      last = now
    }
  })
