import { today } from '#app/base/time.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getPageTags } from '#app/data/tag/page-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { addKeyword } from '../create/countdown-create-controller.ts'
import { countdownCreatePage } from '../create/create-page.ts'
import { countdownDetailPage } from '../detail/detail-page.ts'
import { nearestFirst } from './nearest-first.ts'
import { previewEvents, previewPage } from './preview-data.ts'

export interface CountdownDays {
  /** The page of the notes whose countdowns are shown; without it the calendar's own one. */
  page?: DbTags
  /** Only shows what such a page is like. */
  isPreview?: boolean
}

/** Stands for all categories together. */
const all = '全部'
const ownPage = '倒计时'

/** The countdowns of one page, by category. */
export class CountdownDaysController extends BaseController<CountdownDays | undefined> {
  page?: DbTags
  /** Missing until they are known. */
  events?: readonly DbCalendarEvent[]
  /** From which the days are counted. */
  today = today()
  selectedCategory = all
  itemStyle: 'list' | 'card' = 'list'
  /** Stays when the dialog is left. */
  categoryName = ''
  readonly scroll = new ScrollController()

  override onInit() {
    this.own(followDay((day) => Object.assign(this, { today: day, events: this.events && nearestFirst(this.events) })))
    if (!this.isPreview) return this.follow()
    this.page = previewPage()
    this.events = previewEvents()
  }

  get isPreview() {
    return this.argv?.isPreview ?? false
  }

  get categories() {
    return [all, ...(this.page?.getTopicKeyword().keywords ?? [])]
  }

  get shown() {
    const { events = [], selectedCategory } = this
    return selectedCategory === all ? events : events.filter(({ tags }) => tags.includes(selectedCategory))
  }

  /** Answers whether there is one more. */
  async onAddTag() {
    const name = this.categoryName.trim()
    if (!name) return refuse('请输入标签')
    if (this.categories.includes(name)) return refuse('标签已存在')
    const page = this.page!
    await TagServices.getCalendarInstance({ prev: this }).addTag(name, DbTagType.countdownDays)
    const isAdded = await saveChange(page, () => addKeyword(page, name))
    if (isAdded) this.categoryName = ''
    return isAdded
  }

  /** It goes at once, from every list. */
  removeEvents(event: DbCalendarEvent) {
    return saveChange(event, () => (event.isDelete = true))
  }

  edit(event?: DbCalendarEvent) {
    const category = this.selectedCategory === all ? this.categories[1] : this.selectedCategory
    return push(countdownCreatePage, { prevController: this, argv: { page: this.page, category, event } })
  }

  open(event: DbCalendarEvent) {
    const events = [...this.shown]
    return push(countdownDetailPage, { prevController: this, argv: { events, index: events.indexOf(event), page: this.page } })
  }

  private async follow() {
    const page = this.argv?.page ?? (await getPageTags(this.currentCalendar, [ownPage]))[0]!
    if (this.isClosed) return
    this.page = page
    const found = MenstruationServices.buildEventQuery(page, this.currentCalendar)
    this.own(found.live((events) => (this.events = nearestFirst(events))))
  }
}

function refuse(message: string) {
  showToast(message)
  return false
}
