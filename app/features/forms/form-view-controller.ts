import { dayOf, today } from '#app/base/time.ts'
import { DbAppsCategory, type DbApps } from '#app/data/apps/db-apps.ts'
import { getEnteredTypes, hasRecordForm, hasTimer, isChoice } from '#app/data/apps/record-form.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { formRecordsOfDays, viewOfDay } from '#app/services/records/day-view.ts'
import { runningEntries } from '#app/services/records/save-record.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import { areTwins, FormEntry, type Entering } from './form-entry.ts'

/** Of the latest and those that were begun with it. */
const begunFirst = (running: readonly DbMenstruation[]) => running.findLast((record) => areTwins(record, running[0]!))

const hasTabs = (app: DbApps) => app.category === DbAppsCategory.tabBar

/** The form of one record type, for the selected day and the current calendar; some consist of the types below them. */
export class FormViewController extends BaseController<Entering, boolean> {
  /** What can be filled in here; nothing until it is loaded. */
  entries: FormEntry[] = []
  isLoaded = false
  /** Looks up what is gone on with. */
  reading!: MoreRows
  tabIndex = 0
  /** The types below that are filled in here, or have forms of their own to open. */
  parts: readonly DbApps[] = []
  private running: DbMenstruation[] = []
  private following?: Live

  override onInit() {
    if (!this.hasTabs) this.parts = getEnteredTypes(this.app).filter((app) => hasTabs(app) || hasRecordForm(app))
    this.addEver(
      () => `${this.selectedDay} ${this.currentCalendar.uuid}`,
      () => this.load(),
    )
    this.firstSight = this.load()
  }

  get app() {
    return this.argv.app
  }

  get hasTabs() {
    return hasTabs(this.app)
  }

  get isTouched() {
    return this.entries.some(({ isTouched }) => isTouched)
  }

  entryOf(app: DbApps) {
    return this.entries.find((entry) => entry.app === app)
  }

  /** Stores whatever was touched; a form that stands alone is stored as it is. False when something is missing. */
  async saveForm() {
    const touched = this.entries.filter(({ isTouched }) => isTouched)
    const due = touched.length || this.parts.length ? touched : this.entries.slice(this.tabIndex, this.tabIndex + 1)
    if (!due.length) return this.parts.length > 0
    for (const entry of due) {
      this.tabIndex = this.hasTabs ? this.entries.indexOf(entry) : 0
      if (!(await entry.save())) return false
    }
    return true
  }

  isRunning(app: DbApps) {
    return this.running.some(({ formName }) => formName === app.formName)
  }

  /** Another day or calendar begins new entries; only choices, and timers that still run, are gone on with. */
  private load() {
    for (const entry of this.entries) entry.close()
    this.entries = []
    this.reading = new MoreRows(() => this.begin())
    return this.reading.load()
  }

  private async begin() {
    this.drop(this.following)
    this.following = this.own(liveQuery([dbMenstruations], () => this.findRunning(), (running) => (this.running = running)))
    if (this.enteredHere.some((app) => isChoice(app) || hasTimer(app))) await this.goOn(this.following)
    else this.enter([])
    return false
  }

  private async goOn({ shown }: Live) {
    const { selectedDay, currentCalendar } = this
    const [chosen] = await Promise.all([this.findChosen(), shown])
    if (this.isClosed || this.selectedDay !== selectedDay || this.currentCalendar !== currentCalendar) return
    this.enter([...chosen, ...this.running])
  }

  private enter(begun: readonly DbMenstruation[]) {
    this.entries = this.enteredHere.map((app) => {
      const own = begun.filter(({ formName }) => formName === app.formName)
      const findRunning = () => this.running.filter(({ formName }) => formName === app.formName)
      const argv: Entering = isChoice(app) ? { app, chosen: own } : { app, record: this.argv.record ?? begunFirst(own), findRunning }
      const argument = this.copyArgument({ argv, selectedDate: this.selectedDay })
      return this.own(make(FormEntry, { arguments: argument, prevController: this }))
    })
    this.isLoaded = true
  }

  private async findChosen() {
    const formNames = this.enteredHere.filter(isChoice).map(({ formName }) => formName)
    if (!formNames.length) return []
    const { selectedDay: day, currentCalendar: calendar } = this
    const view = viewOfDay(await formRecordsOfDays(calendar, day, day, formNames).find())
    return [...view.values()].flatMap(({ records }) => records)
  }

  /** Whoever enters something for an earlier day doesn't mean what runs now. */
  private async findRunning() {
    const { currentCalendar, selectedDay } = this
    const apps = [...this.enteredHere, ...this.parts].filter((app) => !isChoice(app))
    const running = await runningEntries(currentCalendar, apps.map(({ formName }) => formName)).find()
    return selectedDay === today() ? running : running.filter(({ date }) => dayOf(date!) === selectedDay)
  }

  /** Of a choice, a day has one: it is made in passing. */
  private get enteredHere() {
    if (this.hasTabs) return this.app.getSubApps().filter(hasRecordForm)
    return this.parts.length ? this.parts.filter(isChoice) : [this.app].filter(hasRecordForm)
  }
}
