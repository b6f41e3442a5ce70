import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { dbTags, type DbTags } from '#app/data/tag/db-tags.ts'
import { getAllThemes } from '#app/data/tag/notes-pages.ts'
import { BaseController } from '#app/kit/controller.ts'
import type { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { or } from '#app/store/condition.ts'
import { liveQuery } from '#app/store/live-query.ts'

const pause = 300

/** Offers tags while one is being typed: the calendar's themes first, then those that fit what is written. */
export class TextEditTagSearchController extends BaseController {
  themes: readonly DbTags[] = []
  /** Empty as long as the themes are offered. */
  results: readonly string[] = []
  readonly textController: QnRichTextEditingController
  private cancelSearch: Cancel = () => {}

  constructor(textController: QnRichTextEditingController) {
    super()
    this.textController = textController
  }

  override onInit() {
    const hear = (tags: string[]) => this.hear(tags)
    this.textController.tagSearchCallbacks.push(hear)
    this.own(() => this.textController.removeTagSearchCallback(hear))
    this.own(() => this.cancelSearch())
    this.addEver(() => this.textController.isTagSelection, (isTyping) => isTyping && this.loadThemes())
    return this.loadThemes()
  }

  onAddTag(name: string) {
    this.textController.insertTextSelectionTag(name)
  }

  /** There may be new ones, here or from another phone. */
  private async loadThemes() {
    this.themes = await getAllThemes(this.currentCalendar)
  }

  private hear(tags: string[]) {
    this.cancelSearch()
    if (tags.length) this.cancelSearch = clock.after(pause, () => this.search(tags))
    else this.results = []
  }

  /** Tags that are still on their way from the server are offered as soon as they are here. */
  private search(tags: readonly string[]) {
    const find = () => findNames(this.currentCalendar.uuid, [...new Set(tags)].map((tag) => tag.slice(1)))
    this.cancelSearch = liveQuery([dbTags], find, (names) => (this.results = names))
  }
}

/** By a part of the name or the start of how it is read, as in yd, yun or dong for 运动; the most used first. */
const findNames = (calendarUuid: number, terms: string[]) =>
  dbTags
    .where({ calendarUuid, isDelete: false })
    .where(({ name, words }) => or(...terms.flatMap((term) => [name.contains(term), words.hasStart(term)])))
    .sort('-hot')
    .distinct('name')
    .limit(100)
    .values('name')
