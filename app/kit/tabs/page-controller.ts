import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'

interface PageView {
  show(page: number, isSoft: boolean): void
}

/** A page's hold on a pager, which need not be on the screen. */
export class PageController {
  /** Where the pager stands; a fraction while it is between two pages. */
  page: number
  private view?: PageView

  constructor(initialPage = 0) {
    this.page = initialPage
    return shallowReactive(this)
  }

  attach(view: PageView): Cancel {
    this.view = view
    return () => {
      if (this.view === view) this.view = undefined
    }
  }

  jumpToPage(page: number) {
    if (this.view) this.view.show(page, false)
    else this.page = page
  }

  animateToPage(page: number) {
    if (this.view) this.view.show(page, true)
    else this.page = page
  }
}
