import { dayOf, endingNow, millisecondsBetween, type Day } from '#app/base/time.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { UterineModel } from '#app/data/menstruation/pregnancy/uterine-model.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirmLoss, tryToStore } from '#app/kit/save-change.ts'
import { recordsOfForm } from '#app/services/records/queries.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'

const formName = DbAppsFormName.uterineContraction

export class UterineContractionRecordController extends BaseController {
  /** The latest day and contraction first. */
  days = new Map<Day, UterineModel[]>()
  running?: UterineModel

  override onInit() {
    this.own(recordsOfForm(formName).live((records) => (this.days = byDay(records))))
  }

  toggle() {
    if (this.running) return this.end()
    this.running = new UterineModel()
  }

  /** A contraction ends with its page. */
  async leave() {
    return (await this.end()) || confirmLoss()
  }

  /** Answers whether nothing is left to store; what can't be stored stays on the page as it ended. */
  private async end() {
    const { running } = this
    if (!running) return true
    running.endTime ??= endingNow(running.startTime)
    this.running = undefined
    const isStored = await tryToStore(() => this.store(running))
    if (!isStored) this.running ??= running
    return isStored
  }

  private async store(contraction: UterineModel) {
    const { startTime } = contraction
    const before = await recordsOfForm(formName).where(({ date }) => date.below(startTime)).first()
    if (before?.date) contraction.interval = Math.trunc(millisecondsBetween(before.date, startTime) / 1000)
    const record = MenstruationServices.newMenstruation({ formName }, this.currentCalendar)
    record.date = startTime
    record.setContext(contraction)
    record.updateKeyLastTime(UterineModel.typeName)
    await record.save()
  }
}

function byDay(records: readonly DbMenstruation[]) {
  const contractions = records.flatMap((record) => record.getContext(UterineModel) ?? [])
  return Map.groupBy(contractions, ({ startTime }) => dayOf(startTime))
}
