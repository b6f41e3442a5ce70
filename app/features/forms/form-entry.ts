import { toText } from '#app/base/json.ts'
import { dayOf, millisecondsBetween, today } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { isChoice } from '#app/data/apps/record-form.ts'
import { joinValues } from '#app/data/document/join-documents.ts'
import type { PromptsForm } from '#app/data/forms/prompts-form.ts'
import { newRecordForm } from '#app/data/forms/record-form.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import { BabySleepContext } from '#app/data/menstruation/baby/baby-sleep-context.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange, tryToStore } from '#app/kit/save-change.ts'
import { chosenIn } from '#app/services/records/day-view.ts'
import { saveChoice } from '#app/services/records/save-choice.ts'
import { writeRecordForm } from '#app/services/records/save-record.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { isSame } from '#app/store/merge.ts'

export interface Entering {
  app: DbApps
  /** The entry to go on with; without one, a new one begins. */
  record?: DbMenstruation
  /** Of a choice all that the day has: several phones may have made it apart. */
  chosen?: readonly DbMenstruation[]
  /** Those of this type whose timers run. */
  findRunning?: () => readonly DbMenstruation[]
}

/** What stands in the form, finished or not. */
interface Entered {
  form: unknown
  remark: string
}

/** Earlier versions of the app didn't keep what stood there before. */
type Kept = [form: unknown, remark: string, before?: Entered]

/** Two phones without network have timed the same; one that began hours before the other was forgotten. */
export const areTwins = (one: DbMenstruation, other: DbMenstruation) =>
  Math.abs(millisecondsBetween(one.date!, other.date!)) < 3_600_000

const isRunning = (record: DbMenstruation, app: DbApps) => record.localId > 0 && record.getFormContext(app).isTimerActive()
const tell = (fault: string) => snackbar('错误', fault)

/** What is entered into one form, for the selected day and the current calendar. */
export class FormEntry extends BaseController<Entering> {
  form!: PromptsForm
  remark = ''
  /** What others change waits meanwhile: the keyboard would lose its unfinished word, and the cursor its place. */
  isTyping = false
  private record!: DbMenstruation
  /** What stood there when the user began, or when others changed it last. */
  private before!: Entered
  private draft!: DbDraft
  private draftName = ''
  private isForToday = false
  private isStoring = false

  override onInit() {
    this.isForToday = this.selectedDay === today()
    this.form = newRecordForm(this.app)!
    this.record = this.argv.record ?? new DbMenstruation()
    this.before = this.entered
    this.hear()
    this.draftName = this.nameDraft()
    const read = (): Kept | undefined => (this.isTouched ? [this.entered.form, this.remark, this.before] : undefined)
    this.draft = keepDraft(this, () => this.draftName, read, ([form, remark, before]) => this.hear({ form, remark }, before))
    this.addEver(
      () => !this.isTyping && [this.record, ...this.chosen].map(({ dataString, attribute }) => dataString + attribute).join(),
      () => this.isTyping || this.isStoring || this.hear(),
    )
  }

  get app() {
    return this.argv.app
  }

  private get chosen() {
    return this.argv.chosen ?? []
  }

  private get isChoice() {
    return isChoice(this.app)
  }

  get isTouched() {
    return !isSame(this.entered, this.before)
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
    this.isTyping = false
    if (!this.check()) return false
    const { entered, isChoice } = this
    this.isStoring = true
    const isStored = await (isChoice ? this.saveChoice() : this.saveRecord())
    this.isStoring = false
    if (!isStored) return false
    this.before = entered
    // A time that nobody chose stays from now on as it was stored, and others may have changed the rest meanwhile.
    if (!isChoice || this.chosen.length) this.hear()
    // What is half-written from now on belongs to the entry.
    this.draftName = this.nameDraft()
    return true
  }

  /** What others have changed shows at once; what was entered here while `before` stood there stays. */
  private hear(entered = this.entered, before = this.before) {
    const { stored } = this
    const { form, remark } = joinValues({ known: [before], ours: entered, theirs: stored })
    this.form.setValue(form)
    this.remark = remark
    this.before = stored
  }

  /** As the form shows it. */
  private get stored(): Entered {
    const { app, isChoice, record, chosen } = this
    const form = newRecordForm(app)!
    form.setValue(isChoice ? chosenIn(chosen.map(({ data }) => data), app.formName) : record.data)
    return { form: form.getEntered(), remark: record.getAttr(DbMenstruationAttributes.remark, toText) ?? '' }
  }

  private async saveRecord() {
    const { app, currentCalendar, day, record, remark } = this
    // Somebody may have deleted it: only what was entered brings it back.
    if (record.localId && !this.isTouched) return true
    const write = () => {
      writeRecordForm(this.form, app, currentCalendar, record, day)
      if (remark) record.setAttr(DbMenstruationAttributes.remark, remark)
      else record.removeAttr(DbMenstruationAttributes.remark)
    }
    const wasRunning = isRunning(record, app)
    const isStored = await saveChange(record, write, { drafts: [this.draft] })
    if (isStored && wasRunning && !isRunning(record, app)) await this.removeTwins()
    return isStored
  }

  /** What says more than when it began stays. */
  private removeTwins() {
    const { app, record } = this
    const isTwin = (other: DbMenstruation) =>
      other !== record && areTwins(other, record) && other.getFormContext(app) instanceof BabySleepContext &&
      !other.getAttr(DbMenstruationAttributes.remark, toText)
    const twins = this.argv.findRunning?.().filter(isTwin) ?? []
    return tryToStore(() => Promise.all(twins.map((twin) => twin.delete())))
  }

  private saveChoice() {
    const { app, currentCalendar, selectedDay, form, before } = this
    return tryToStore(() => saveChoice(app, currentCalendar, selectedDay, form.getValue(), before.form))
  }

  private get entered(): Entered {
    return { form: this.form.getEntered(), remark: this.remark }
  }

  private nameDraft() {
    const { app, currentCalendar, record, selectedDay } = this
    const isNew = this.isChoice || !record.localId
    return `form ${app.formName} ${isNew ? `${selectedDay} ${currentCalendar.uuid}` : record.uuid}`
  }
}
