import { toText, writeJson } from '#app/base/json.ts'
import { dayOf, today } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { isChoice } from '#app/data/apps/record-form.ts'
import type { PromptsForm } from '#app/data/forms/prompts-form.ts'
import { newRecordForm } from '#app/data/forms/record-form.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange, tryToStore } from '#app/kit/save-change.ts'
import { saveChoice } from '#app/services/records/save-choice.ts'
import { writeRecordForm } from '#app/services/records/save-record.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

export interface Entering {
  app: DbApps
  /** The entry to go on with; without one, a new one begins. */
  record?: DbMenstruation
}

const tell = (fault: string) => snackbar('错误', fault)

/** What is entered into one form, for the selected day and the current calendar. */
export class FormEntry extends BaseController<Entering> {
  form!: PromptsForm
  remark = ''
  private record!: DbMenstruation
  /** What was entered when it was last loaded or stored. */
  private stored = ''
  private draft!: DbDraft
  private draftName = ''
  private isForToday = false

  override onInit() {
    this.isForToday = this.selectedDay === today()
    this.form = newRecordForm(this.app)!
    this.record = this.argv.record ?? new DbMenstruation()
    this.load()
    this.draftName = this.nameDraft()
    const read = () => (this.isTouched ? this.values : undefined)
    this.draft = keepDraft(this, () => this.draftName, read, ([values, remark]) => {
      this.form.setValue(values)
      this.remark = remark
    })
    this.addEver(
      () => this.record.dataString,
      () => this.isTouched || this.load(),
    )
  }

  get app() {
    return this.argv.app
  }

  private get isChoice() {
    return isChoice(this.app)
  }

  get isTouched() {
    return this.entered !== this.stored
  }

  /** An entry stays on the day on which it lies. A new one of today goes along when the form is open over midnight. */
  get day() {
    if (this.record.date) return dayOf(this.record.date)
    return this.isForToday ? today() : this.selectedDay
  }

  /** Whether it can be stored; otherwise the user is told what is missing. */
  check() {
    return this.form.verifyInput(tell)
  }

  /** The first save makes an entry, later ones change it. */
  async save() {
    if (!this.check()) return false
    const { entered, isChoice } = this
    if (!(await (isChoice ? this.saveChoice() : this.saveRecord()))) return false
    this.stored = entered
    if (isChoice) return true
    // A time that nobody chose stays from now on as it was stored.
    if (!this.isTouched) this.load()
    // What is half-written from now on belongs to the entry.
    this.draftName = this.nameDraft()
    return true
  }

  private load() {
    const { app, record } = this
    this.form.setValue(this.isChoice ? record.getValueFor(app.formName) : record.data)
    this.remark = record.getAttr(DbMenstruationAttributes.remark, toText) ?? ''
    this.stored = this.entered
  }

  private saveRecord() {
    const { app, currentCalendar, day, record, remark } = this
    const write = () => {
      writeRecordForm(this.form, app, currentCalendar, record, day)
      if (remark) record.setAttr(DbMenstruationAttributes.remark, remark)
      else record.removeAttr(DbMenstruationAttributes.remark)
    }
    return saveChange(record, write, { drafts: [this.draft] })
  }

  private saveChoice() {
    const value = this.form.getValue() as string | string[]
    return tryToStore(() => saveChoice(this.app, this.currentCalendar, this.selectedDay, value))
  }

  private get values(): [unknown, string] {
    return [this.form.getEntered(), this.remark]
  }

  private get entered() {
    return writeJson(this.values)
  }

  private nameDraft() {
    const { app, currentCalendar, record, selectedDay } = this
    const isNew = this.isChoice || !record.localId
    return `form ${app.formName} ${isNew ? `${selectedDay} ${currentCalendar.uuid}` : record.uuid}`
  }
}
