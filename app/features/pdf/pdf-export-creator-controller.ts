/*
 * Leads from a range of days and some tags to a PDF of the records found. `applyFilters` builds
 * the query, selects all that it finds and moves on a step; the toggles then change the selection,
 * and `export` hands it over with the title. Loading, searching and exporting run through
 * `working`, which keeps `isBusy` and reports failures.
 */
import { dayEnd, dayStart, monthEnd, monthStart, today, type Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getAllThemes } from '#app/data/tag/notes-pages.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { showPlatformDatePicker } from '#app/kit/pickers/pickers.ts'
import { getMainCurrent } from '#app/services/calendars/user-calendars.ts'
import { PdfServices } from '#app/services/pdf/pdf-services.ts'
import { buildSpokenQuery } from '#app/services/records/queries.ts'
import { tellFailure } from './tell-failure.ts'

export const steps = ['选择标签', '筛选记录', '导出配置']

const firstDay = '2020-01-01'
/**
 * Makes a new list each time, since `selected` and `found` can be the same array and a change in
 * place would hit both. One that is taken out and put back stands at the end: [a, b] becomes [b],
 * then [b, a].
 */
const toggle = <T>(list: readonly T[], one: T) => (list.includes(one) ? list.filter((other) => other !== one) : [...list, one])

/** From a stretch of days to a document of its records, in three steps. */
export class PdfExportCreatorController extends BaseController {
  step = 0
  startDate: Day = monthStart(today())
  endDate: Day = monthEnd(today())
  themes: readonly DbTags[] = []
  selectedThemes: readonly DbTags[] = []
  found: readonly DbMenstruation[] = []
  /** In the order of the document. */
  selected: readonly DbMenstruation[] = []
  isBusy = false
  title = '我的日常记录'

  override onInit() {
    return this.working('加载标签失败', async () => (this.themes = await getAllThemes(this.currentCalendar)))
  }

  /** From his own pages the user exports what he has written anywhere, from those of another calendar its records alone. */
  get isOfAll() {
    // Compares the objects themselves, not their numbers.
    return this.current === getMainCurrent()
  }

  get isAllSelected() {
    // Lengths are enough as long as only records out of `found` are toggled. Two empty lists count
    // as all selected.
    return this.selected.length === this.found.length
  }

  async pickStart() {
    const day = await showPlatformDatePicker(this.startDate, { title: '选择开始日期', firstDate: firstDay, lastDate: today() })
    if (!day) return
    this.startDate = day
    // Keeps the range from running backwards: with an end on the 5th, a start on the 10th moves
    // the end to the 10th.
    if (this.endDate < day) this.endDate = day
  }

  async pickEnd() {
    const { startDate: firstDate, endDate } = this
    const lastDate = today()
    // The end begins as the last of the month, which may lie ahead, while the picker stops at
    // today. On the 10th it opens at the 10th and not at the 31st.
    const initial = endDate < lastDate ? endDate : lastDate
    // A picker left without a choice keeps the old end, not the day it was opened at.
    this.endDate = (await showPlatformDatePicker(initial, { title: '选择结束日期', firstDate, lastDate })) ?? endDate
  }

  toggleTheme(theme: DbTags) {
    this.selectedThemes = toggle(this.selectedThemes, theme)
  }

  toggleRecord(record: DbMenstruation) {
    this.selected = toggle(this.selected, record)
  }

  toggleAll() {
    this.selected = this.isAllSelected ? [] : this.found
  }

  applyFilters() {
    return this.working('筛选记录失败', async () => {
      // Both days count in full, from the start of the first to the end of the last.
      const range = { startDate: dayStart(this.startDate), endDate: dayEnd(this.endDate) }
      const spoken = buildSpokenQuery(this.selectedThemes, range)
      const offered = this.isOfAll ? spoken : spoken.where({ calendarUuid: this.currentCalendar.uuid })
      // Each search selects everything anew; what was deselected before is forgotten.
      this.selected = this.found = await offered.find()
      // Reached only when the search succeeded, so a failure leaves the user at the step he was
      // on.
      this.step = 1
    })
  }

  /** Answers with the path of the document. */
  async export() {
    if (!this.selected.length) return void showToast('请至少选择一条记录')
    // Stays undefined when the export fails, because `working` reports the error and doesn't pass
    // it on.
    let path: string | undefined
    await this.working('导出失败', async () => (path = await PdfServices.generatePdf(this.selected, this.title)))
    return path
  }

  private async working(name: string, work: () => Promise<unknown>) {
    this.isBusy = true
    try {
      await work()
    } catch (error) {
      tellFailure(name, error)
    } finally {
      // Also after a failure, otherwise the page would stay busy.
      this.isBusy = false
    }
  }
}
