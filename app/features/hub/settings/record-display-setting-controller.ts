import type { DbApps } from '#app/data/apps/db-apps.ts'
import { BaseController } from '#app/kit/controller.ts'
import { saveTools, toggleTool, toolsOf, toolsWith } from '../tools.ts'

/** Chooses the tools that a calendar shows, and their order. */
export class RecordDisplaySettingController extends BaseController {
  /** While it is being changed; whoever leaves the page keeps the old one. */
  private order?: readonly DbApps[]
  /** The order that others saw, too, when the change began. */
  private before: DbApps[] = []

  get isEdit() {
    return this.order !== undefined
  }

  get displayApps() {
    return this.order ?? toolsOf(this.currentCalendar)
  }

  get otherApps() {
    return toolsWith('homeApps').filter((app) => !this.displayApps.includes(app))
  }

  /** Begins to change the order, or stores it. */
  async toggleEdit() {
    if (!this.order) this.order = this.before = toolsOf(this.currentCalendar)
    else if (await saveTools(this.currentCalendar, this.order, this.before)) this.order = undefined
  }

  toggle(app: DbApps) {
    if (!this.isEdit) void toggleTool(this.currentCalendar, app)
  }

  move(from: number, to: number) {
    const others = this.displayApps.toSpliced(from, 1)
    this.order = others.toSpliced(to, 0, this.displayApps[from]!)
  }
}
