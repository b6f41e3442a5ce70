import { BaseController } from '../controller.ts'
import { observeNavigation, type Entry } from '../navigation/entry.ts'

/** A figure of the assistant above a page. It steps aside while another page lies on that one. */
export class YeYeOverlayController extends BaseController {
  /** The last one lies on top. */
  private static controllers: YeYeOverlayController[] = []

  isHidden = false

  override onInit() {
    YeYeOverlayController.controllers.push(this)
  }

  override onClose() {
    YeYeOverlayController.controllers = YeYeOverlayController.controllers.filter((other) => other !== this)
  }

  /** Answers with the one that it has hidden. */
  static hideTopController() {
    const top = this.controllers.at(-1)
    if (!top || top.isHidden) return undefined
    top.isHidden = true
    return top
  }

  static showTopController(controller?: YeYeOverlayController) {
    if (controller) controller.isHidden = false
  }
}

const hiddenBy = new WeakMap<Entry, YeYeOverlayController>()

observeNavigation({
  didPush(page) {
    const hidden = YeYeOverlayController.hideTopController()
    if (hidden) hiddenBy.set(page, hidden)
  },
  didPop: (page) => YeYeOverlayController.showTopController(hiddenBy.get(page)),
})
