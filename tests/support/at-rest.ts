import type { Page } from 'playwright-core'

/**
 * Waits until nothing on the screen has moved for some frames, however long those take, nor is still being unrolled or
 * faded in. A busy ring may go on, and so may decorations.
 */
export const atRest = (page: Page) =>
  page.evaluate(async () => {
    const lively = ':is([role=progressbar], [aria-hidden=true] *)'
    const placeOf = (element: Element) => Object.values(element.getBoundingClientRect().toJSON())
    const places = () => [...document.querySelectorAll(`body :not(${lively})`)].map(placeOf).join()
    const isChanging = (motion: Animation) =>
      motion instanceof CSSTransition && !(motion.effect as KeyframeEffect).target?.matches(lively)
    for (let last = '', stillFrames = 0; stillFrames < 6; ) {
      await new Promise(requestAnimationFrame)
      const now = places()
      stillFrames = now === last && !document.getAnimations().some(isChanging) ? stillFrames + 1 : 0
      last = now
    }
  })
