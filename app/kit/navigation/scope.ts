import { make, type BaseController, type ControllerType, type StartOptions } from '../controller.ts'
import type { Page } from './page.ts'

/** The controllers of one opened page, found by type; what it hasn't is looked for in the page it came from. */
export class ControllerScope {
  private readonly page: Page
  private readonly options: StartOptions
  private readonly parent?: ControllerScope
  private readonly made = new Map<ControllerType, BaseController>()

  constructor(page: Page, options: StartOptions, parent?: ControllerScope) {
    this.page = page
    this.options = options
    this.parent = parent
  }

  /** The one that belongs to the view. */
  get main() {
    const [type] = this.page.controllers
    return type && this.findOwn(type)
  }

  findOrNull<C extends BaseController>(type: ControllerType<C, never>): C | undefined {
    const own = this.page.controllers.find((candidate) => candidate === (type as ControllerType))
    return own ? (this.findOwn(own) as C) : this.parent?.findOrNull(type)
  }

  close() {
    for (const controller of this.made.values()) controller.close()
  }

  private findOwn(type: ControllerType) {
    const known = this.made.get(type)
    if (known) return known
    const controller = make(type, this.options)
    this.made.set(type, controller)
    return controller
  }
}
