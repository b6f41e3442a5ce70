import { nextTick } from 'vue'
import { clock } from '#app/base/clock.ts'
import { clamp } from '#app/base/numbers.ts'
import { BaseController } from '../controller.ts'
import { painted } from '../frames.ts'
import { softly } from '../lists/soft-scroll.ts'
import type { PageController } from './page-controller.ts'

const restingWidth = 25

/** The selected tab of a strip and the mark under it. */
export class TabViewController extends BaseController {
  currentIndex = 0
  indicatorLeft = 10
  indicatorWidth = 30
  /** The pages that belong to the tabs are between two of them. */
  isSliding = false
  /** Set while the strip is on the screen. */
  bar?: HTMLElement
  readonly tabs = new Map<number, HTMLElement>()

  override onInit() {
    this.addEver(() => this.currentIndex, () => void nextTick(() => this.resetTagHand()))
  }

  /** The widths stand only when the fonts do. */
  override onReady() {
    this.own(clock.after(200, () => this.resetTagHand()))
  }

  resetTagHand() {
    this.resetTagCenter()
  }

  /** Brings the selected tab to the middle as far as the strip can be scrolled, and the mark under it. */
  resetTagCenter() {
    const tab = this.tabs.get(this.currentIndex)
    if (!tab || !this.bar) return
    const { scrollLeft, clientWidth, scrollWidth } = this.bar
    const middle = tab.offsetLeft + tab.offsetWidth / 2
    this.indicatorLeft = middle - restingWidth / 2
    this.indicatorWidth = restingWidth
    const left = clamp(middle - clientWidth / 2, 0, scrollWidth - clientWidth)
    if (Math.abs(left - scrollLeft) > 1) this.bar.scrollTo({ left, behavior: softly() })
  }

  /** The mark stretches from tab to tab with the pages. */
  onPageChange({ page }: PageController) {
    const index = Math.floor(page)
    const share = page - index
    const [tab, next] = [this.tabs.get(index), this.tabs.get(index + 1)]
    if (share === 0 || !tab || !next) return this.rest(index)
    const shift = Math.min(share ** 2 * next.offsetWidth, next.offsetLeft - tab.offsetLeft)
    this.isSliding = true
    this.indicatorLeft = tab.offsetLeft + shift
    this.indicatorWidth = Math.max(tab.offsetWidth - shift + share * next.offsetWidth, next.offsetWidth)
  }

  private async rest(index: number) {
    this.currentIndex = index
    this.isSliding = false
    await painted()
    this.resetTagCenter()
  }
}
