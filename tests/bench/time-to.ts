import type { Locator, Page } from 'playwright-core'

declare const phone: { pages: { toNamed(name: string): Promise<void> } }

/** Milliseconds from the tap until what is wanted is painted. */
export const timeFromTap = (button: Locator, wanted: string) => button.evaluate(timeTo, { wanted })

/** Milliseconds from the call that opens the page of this name until what is wanted is painted. */
export const timeToOpen = (page: Page, name: string, wanted: string) => page.locator('body').evaluate(timeTo, { name, wanted })

async function timeTo(button: HTMLElement | SVGElement, { name, wanted }: { name?: string; wanted: string }) {
  const start = performance.now()
  if (name) void phone.pages.toNamed(name)
  else button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  do await new Promise(requestAnimationFrame)
  while (!document.querySelector(wanted))
  // The frame in which it is found paints it, and lets no other task in before that.
  await scheduler.postTask(() => {}, { priority: 'user-blocking' })
  return performance.now() - start
}
