import { today } from '#app/base/time.ts'
import { getCountdownCategory } from '#app/data/events/countdown-category.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { BirthdayCardController } from '../cards/birthday-card-controller.ts'
import { CountDownStyleBaseController } from '../cards/count-down-style-base-controller.ts'
import { countdownCreatePage } from '../create/create-page.ts'

export interface CountdownDaysArguments {
  events: readonly DbCalendarEvent[]
  /** That of the one in front. */
  index: number
  /** The page of the notes through which they were reached. */
  page?: DbTags
}

/** Countdowns as large cards, one at a time. They are the same objects as elsewhere, so that every change shows. */
export class CountdownDetailController extends BaseController<CountdownDaysArguments> {
  /** Without those that somebody deletes meanwhile. */
  events: readonly DbCalendarEvent[] = []
  currentIndex = 0
  /** From which the days are counted. */
  today = today()
  private isOpeningEditor = false

  override onInit() {
    const { events, index } = this.argv
    const isThere = ({ isDelete }: DbCalendarEvent) => !isDelete
    this.events = events.filter(isThere)
    this.currentIndex = index
    this.own(followDay((day) => (this.today = day)))
    this.addEver(() => events.filter(isThere), (left) => (left.length ? this.show(left) : this.popAndBack()))
  }

  get card() {
    return this.getController(this.events[this.currentIndex]!)
  }

  /** One for each countdown and kind of card: a birthday's keeps its lines while others are looked at. */
  getController(event: DbCalendarEvent) {
    const isBirthday = event.isBirthdayCard()
    const type = isBirthday ? BirthdayCardController : CountDownStyleBaseController
    return this.findController(type, `${event.uuid} ${isBirthday}`, () => new type(event))
  }

  showEditorCard() {
    return this.card.showEditorCard()
  }

  async onToEditor({ isAdvanced = false } = {}) {
    if (this.isOpeningEditor) return
    this.isOpeningEditor = true
    try {
      const { event } = this.card
      const page = this.argv.page ?? (await getCountdownCategory(event))
      const given = { current: event.userIndex }
      void push(countdownCreatePage, { prevController: this, arguments: given, argv: { page, event, isAdvanced } })
    } finally {
      this.isOpeningEditor = false
    }
  }

  /** The card in front stays there while it exists. */
  private show(events: readonly DbCalendarEvent[]) {
    const index = events.indexOf(this.events[this.currentIndex]!)
    this.currentIndex = index < 0 ? Math.min(this.currentIndex, events.length - 1) : index
    this.events = events
  }
}
