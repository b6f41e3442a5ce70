import { today } from '#app/base/time.ts'
import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbTags, type DbTags } from '#app/data/tag/db-tags.ts'
import { getPageTags } from '#app/data/tag/page-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { push, pushUnique } from '#app/kit/navigation/stack.ts'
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
  /** Those of the category, as far as the reader has come. */
  found?: QueryRows<DbCalendarEvent>
  /** In any category. */
  hasEvents = false
  /** From which the days are counted. */
  today = today()
  selectedCategory = all
  itemStyle: 'list' | 'card' = 'list'
  /** Stays when the dialog is left. */
  categoryName = ''
  readonly scroll = new ScrollController()
  private preview?: readonly DbCalendarEvent[]

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    if (!this.isPreview) return this.follow()
    Object.assign(this, { page: previewPage(), preview: previewEvents(), hasEvents: true })
  }

  get isPreview() {
    return this.argv?.isPreview ?? false
  }

  get categories() {
    return [all, ...(this.page?.getTopicKeyword().keywords ?? [])]
  }

  get shown() {
    return this.preview ?? this.found?.rows ?? []
  }

  get isEmpty() {
    return !this.shown.length && this.found?.state === 'ended'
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

  /** With all others of the category, also those that the reader hasn't come to. */
  async open(event: DbCalendarEvent) {
    const events = (await dbCalendarEvents.getMany(await this.findIds())).filter((found) => found !== undefined)
    return pushUnique(countdownDetailPage, { prevController: this, argv: { events, index: events.indexOf(event), page: this.page } })
  }

  private async follow() {
    const page = this.argv?.page ?? (await getPageTags(this.currentCalendar, [ownPage]))[0]!
    if (this.isClosed) return
    this.page = page
    this.addEver(() => [this.selectedCategory, this.today], () => this.show())
    this.show()
  }

  private show() {
    this.drop(this.found)
    this.found = this.own(new QueryRows({ collection: dbCalendarEvents, besides: [dbTags], ids: () => this.findIds() }))
  }

  /** Of all countdowns only what decides on their order is read. */
  private async findIds() {
    const { page, selectedCategory } = this
    const query = MenstruationServices.buildEventQuery(page!, this.currentCalendar)
    const events = await query.pick('localId', 'isPinToTop', 'deadTime', 'eventTime', 'attribute', 'tags')
    this.hasEvents = events.length > 0
    const chosen = selectedCategory === all ? events : events.filter(({ tags }) => tags.includes(selectedCategory))
    return nearestFirst(chosen).map(({ localId }) => localId)
  }
}

function refuse(message: string) {
  showToast(message)
  return false
}
