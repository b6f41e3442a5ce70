import { clock } from '#app/base/clock.ts'
import { toTagName } from '#app/base/hash-tags.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import type { DbTagType } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { liveQuery } from '#app/store/live-query.ts'

export interface TagChoice {
  /** Whatever is made here gets it. */
  tagType: DbTagType
  /** Offered before anything is searched for. Names need no tag behind them. */
  offered?: readonly (DbTags | string)[]
  selected?: readonly (DbTags | string)[]
  /** A tap on a tag is the answer. */
  isSingle?: boolean
  /** New tags are stored in the calendar at once. */
  isSave?: boolean
  /** Only what is there can be picked. */
  isFixed?: boolean
  viewType?: 'list' | 'tag'
  title?: string
  hintText?: string
  /** Offers to do without a tag. */
  onClear?: () => void
}

const pause = 300

export class TagSelectController extends BaseController {
  text = ''
  displayed: readonly DbTags[] = []
  selected: readonly DbTags[] = []
  isBusy = false
  readonly choice: TagChoice
  private readonly offered: readonly DbTags[]
  private cancelSearch: Cancel = () => {}

  constructor(choice: TagChoice) {
    super()
    this.choice = choice
    this.offered = (choice.offered ?? []).map((tag) => this.toTag(tag))
    this.displayed = this.offered
    this.selected = (choice.selected ?? []).map((tag) => this.toTag(tag))
  }

  override onInit() {
    this.own(() => this.cancelSearch())
    this.addEver(() => this.searchText, (text) => this.hear(text))
  }

  get searchText() {
    return this.text.trim()
  }

  get newName() {
    return toTagName(this.text)
  }

  get mayCreate() {
    const { searchText, newName, displayed } = this
    return !this.choice.isFixed && newName !== '' && !displayed.some(({ name }) => name === searchText || name === newName)
  }

  isSelected({ name }: DbTags) {
    return this.selected.some((tag) => tag.name === name)
  }

  toggleTag(tag: DbTags) {
    const others = this.selected.filter(({ name }) => name !== tag.name)
    this.selected = this.isSelected(tag) ? others : [...others, tag]
  }

  /** Makes a tag of what was typed; in a single choice that is the answer. */
  async create(): Promise<readonly DbTags[] | undefined> {
    const tag = await this.newTag(this.newName)
    if (!tag) return undefined
    if (this.choice.isSingle) return [tag]
    this.toggleTag(tag)
    this.text = ''
    return undefined
  }

  /** What was typed counts, too, unless tags were picked instead. */
  async confirm(): Promise<readonly DbTags[] | undefined> {
    const { searchText, newName, selected, choice } = this
    if (!newName || choice.isFixed || (selected.length > 0 && !choice.isSingle)) return selected
    const known = this.displayed.find(({ name }) => name === searchText) ?? (await this.newTag(newName))
    return known && [known]
  }

  private toTag(tag: DbTags | string) {
    return typeof tag === 'string' ? DbTags.of({ name: tag, tagType: [this.choice.tagType] }) : tag
  }

  private async newTag(name: string) {
    const { isSave, tagType } = this.choice
    if (!isSave) return this.toTag(name)
    if (this.isBusy) return undefined
    this.isBusy = true
    const tags = TagServices.getCalendarInstance({ calendar: this.currentCalendar })
    let tag: DbTags | undefined
    await tryToStore(async () => (tag = await tags.addTag(name, tagType)), '标签没有保存，请重试')
    this.isBusy = false
    return tag
  }

  private hear(text: string) {
    this.cancelSearch()
    if (text && !this.choice.isFixed) this.cancelSearch = clock.after(pause, () => this.search(text))
    else this.displayed = this.atHand.filter(({ name }) => name.includes(text))
  }

  /** What was picked from elsewhere, or is new, stays in sight. */
  private get atHand() {
    const names = new Set(this.offered.map(({ name }) => name))
    return [...this.selected.filter(({ name }) => !names.has(name)), ...this.offered]
  }

  private search(text: string) {
    const found = dbTags
      .where({ calendarUuid: this.currentCalendar.uuid, isDelete: false }, ({ words }) => words.hasPart(text))
      .sort('-hot')
      .distinct('name')
      .limit(100)
    this.cancelSearch = liveQuery([dbTags], () => found.find(), (tags) => (this.displayed = tags))
  }
}
