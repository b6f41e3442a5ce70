/*
 * Times contractions with a toggle, stores each one as a record and shows the stored ones by day.
 * A contraction is in `running` while it lasts and in `ended` while it is being stored, and
 * returns to `running` if that fails. The draft follows whichever of the two is set, so one that
 * was cut off is stored when the page is opened again.
 */
import { clock } from '#app/base/clock.ts'
import { dayOf, endingNow, millisecondsBetween, now, type Day } from '#app/base/time.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { UterineModel } from '#app/data/menstruation/pregnancy/uterine-model.ts'
import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { confirmLoss, tryToStore } from '#app/kit/save-change.ts'
import { recordsOfForm } from '#app/services/records/queries.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

const formName = DbAppsFormName.uterineContraction

export class UterineContractionRecordController extends BaseController {
  /** The latest day and contraction first. */
  days = new Map<Day, UterineModel[]>()
  running?: UterineModel
  /** Has ended, and is being stored. */
  private ended?: UterineModel
  /** The app was there until then: like its page, its end ends a contraction. */
  private seenAt = now()
  private draft!: DbDraft

  override onInit() {
    const read = () => {
      const timed = this.ended ?? this.running
      // A running contraction has no end yet, so the draft takes the last time the page was alive.
      // That time moves every 3000 milliseconds and may lag by about as much.
      return timed && { ...timed.toJson(), endTime: timed.endTime ?? this.seenAt }
    }
    this.draft = keepDraft(this, `contraction ${this.currentCalendar.uuid}`, read, (left) => this.store(UterineModel.fromJson(left)))
    this.own(clock.every(3000, () => (this.seenAt = now())))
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
    // Keeps an end that is already there: a retry one minute after a failed save doesn't make the
    // contraction a minute longer.
    running.endTime ??= endingNow(running.startTime)
    Object.assign(this, { running: undefined, ended: running })
    const isStored = await tryToStore(() => this.store(running))
    this.ended = undefined
    if (!isStored) this.running ??= running
    return isStored
  }

  private async store(contraction: UterineModel) {
    const { startTime } = contraction
    const before = await recordsOfForm(formName).where(({ date }) => date.below(startTime)).first()
    // Counts whole seconds from start to start: 22:15 and 22:21 give 360, however long the first
    // one lasted. Without an earlier record the interval stays as it is.
    if (before?.date) contraction.interval = Math.trunc(millisecondsBetween(before.date, startTime) / 1000)
    const record = MenstruationServices.newMenstruation({ formName }, this.currentCalendar)
    record.date = startTime
    record.setContext(contraction)
    record.updateKeyLastTime(UterineModel.typeName)
    await record.save({ drafts: [this.draft] })
  }
}

function byDay(records: readonly DbMenstruation[]) {
  const contractions = records.flatMap((record) => record.getContext(UterineModel) ?? [])
  return Map.groupBy(contractions, ({ startTime }) => dayOf(startTime))
}
