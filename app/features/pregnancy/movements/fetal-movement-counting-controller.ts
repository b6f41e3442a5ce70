/*
 * Counts taps within an hour that is itself a stored record, marked with `timerMark` as long as it
 * runs. Each change is saved at once, so a page that is opened later finds the record in the live
 * query and goes on with it. `take` chooses that record, closes the user's other marked ones and
 * puts the rest into the history. Ending removes the mark, or deletes the record if nothing was
 * counted.
 */
import { getUserId } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import { timerMark } from '#app/data/menstruation/attributes.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { FetalMovementModel } from '#app/data/menstruation/pregnancy/fetal-movement-model.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { saveChange, tryToStore } from '#app/kit/save-change.ts'
import { recordsOfForm } from '#app/services/records/queries.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'

const formName = DbAppsFormName.fetalMovementCounting

const modelOf = (record: DbMenstruation) => record.getContext(FetalMovementModel)

/** Only who counts sees it run; to others it is over. */
const isCounting = (record: DbMenstruation) =>
  !record.isDelete && record.userId === getUserId() && record.indexWords.includes(timerMark)

export class FetalMovementCountingController extends BaseController {
  /** What was counted before, the latest first. */
  history: DbMenstruation[] = []
  private record?: DbMenstruation

  override onInit() {
    this.own(recordsOfForm(formName).live((records) => this.take(records)))
  }

  /** It runs until the user ends it, also beyond its hour as long as the page is open. */
  get running() {
    return this.record && isCounting(this.record) ? modelOf(this.record) : undefined
  }

  /** The first tap begins the hour, each further one counts. */
  tap() {
    const { running } = this
    // The tap that begins isn't stored as a movement, so two taps leave one time in `taps`.
    return running ? this.count([...running.taps, now()]) : this.begin()
  }

  takeBack() {
    const { taps = [] } = this.running ?? {}
    // Stops at an empty list: the beginning itself can't be taken back, only ended.
    if (taps.length) return this.count(taps.slice(0, -1))
  }

  async end() {
    const { record, running } = this
    if (!record || !running) return
    // Cuts to whole minutes: 39.5 minutes left are announced as 39, and with less than one the
    // advice is left out.
    const minutes = Math.trunc(running.remaining / 60_000)
    const advice = minutes ? `再坚持${minutes}分钟就到1小时了，胎动数据更准确` : ''
    if (!(await confirm('确定要结束吗？', advice, { confirm: '确认结束', cancel: '坚持一下' }))) return
    await (running.taps.length ? saveChange(record, () => close(record)) : tryToStore(() => record.delete()))
  }

  async remove(record: DbMenstruation) {
    const isMeant = await confirm('您确定要删除数据吗？', '', { confirm: '确认删除', isDangerous: true })
    if (isMeant) await tryToStore(() => record.delete())
  }

  private begin() {
    const record = MenstruationServices.newMenstruation({ formName }, this.currentCalendar)
    const model = new FetalMovementModel()
    this.record = record
    return saveChange(record, () => {
      record.setContext(model)
      Object.assign(record, { date: model.startTime, syncAt: model.sharedFrom, indexWords: [timerMark] })
      record.updateKeyLastTime(FetalMovementModel.typeName)
    })
  }

  private count(taps: FetalMovementModel['taps']) {
    const { record, running } = this
    return saveChange(record!, () => {
      running!.taps = taps
      record!.updateContext()
      record!.updateKeyLastTime(FetalMovementModel.typeName)
    })
  }

  /** Goes on with a measurement whose hour isn't over; the others were left alone and end here. */
  private take(records: readonly DbMenstruation[]) {
    const counting = records.filter(isCounting)
    // Time left matters only when a record is chosen; one that is already running here is kept
    // even at 0.
    if (!this.running) this.record = counting.find((record) => modelOf(record)?.remaining)
    const left = counting.filter((record) => record !== this.record)
    // Closing takes the mark away, so when the query delivers these records again they are no
    // longer counting and aren't saved a second time.
    if (left.length) void saveChange(left, () => left.forEach(close))
    this.history = records.filter((record) => record !== this.record && modelOf(record))
  }
}

function close(record: DbMenstruation) {
  record.indexWords = record.indexWords.filter((word) => word !== timerMark)
  record.updateKeyLastTime(FetalMovementModel.typeName)
}
