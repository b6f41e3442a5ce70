import { getUserId } from '#app/base/login.ts'
import { compareTimes } from '#app/base/time.ts'
import { calendars, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { addTag } from '#app/data/tag/add-tag.ts'
import { isIn, tagsOfType } from '#app/data/tag/calendar-tags.ts'
import { tags, type DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { countMost, getHighFrequencyWords, getLatestThemes } from './keyword-counts.ts'

interface CalendarChoice {
  calendar?: DbAppsCalendar
  /** A page; its current calendar is meant. */
  prev?: { current?: { calendarUuid?: number } }
  uuid?: number
}

const instances = new Map<number, TagServices>()

/** The tags of one calendar. Whatever can be answered from memory is answered at once, while a page is drawn. */
export class TagServices {
  readonly calendarUuid: number
  private readonly findTag: (key: string) => DbTags | undefined

  private constructor(calendarUuid: number) {
    this.calendarUuid = calendarUuid
    this.findTag = tags.by((tag) => (isIn(tag, calendarUuid) ? keysOf(tag) : []))
  }

  static getCalendarInstance({ calendar, prev, uuid }: CalendarChoice) {
    const calendarUuid = uuid ?? prev?.current?.calendarUuid ?? calendar?.uuid
    if (calendarUuid === undefined) throw new TypeError('calendarUuid 和 prev 至少需要提供一个非空参数')
    const known = instances.get(calendarUuid)
    if (known) return known
    const created = new TagServices(calendarUuid)
    instances.set(calendarUuid, created)
    return created
  }

  /** By name or by page id, plain or as a search word; old records put "id:" before it. */
  getTag(key: string) {
    return this.findTag(key) ?? this.findTag(key.replace(/^id:/, ''))
  }

  getTags(names: readonly string[]) {
    return names.flatMap((name) => this.getTag(name) ?? [])
  }

  /** The one tag of this name, found or made. */
  addTag(name: string, type: DbTagType | readonly DbTagType[], icon?: string) {
    const { calendarUuid } = this
    const calendar = calendars.all.find(({ uuid }) => uuid === calendarUuid)
    return addTag({ calendarUuid, calendarId: calendar?.remoteId ?? 0, userId: getUserId(), name, types: [type].flat(), icon })
  }

  getAllFixedTags() {
    return tagsOfType(this.calendarUuid, DbTagType.userTags, DbTagType.fixedTheme)
  }

  /** The task lists, in their order. */
  getUserAllTags() {
    const lists = tagsOfType(this.calendarUuid, DbTagType.task).filter((tag) => !tag.isSystemType())
    return lists.toSorted((a, b) => (b.sort ?? 0) - (a.sort ?? 0) || compareTimes(b.updatedAt ?? '', a.updatedAt ?? ''))
  }

  getAccountingExpenseTags() {
    return tagsOfType(this.calendarUuid, 'expense')
  }

  getAccountingIncomeTags() {
    return tagsOfType(this.calendarUuid, 'income')
  }

  getHighFrequencyWords() {
    return getHighFrequencyWords(this.calendarUuid)
  }

  /** What is recorded most of late, as the calendar's themes are called now. */
  async getMostFrequentThemes() {
    const themes = (await getLatestThemes(this.calendarUuid)).map((keys) => new Set(this.getTags(keys)))
    return countMost(themes.flatMap((tags) => [...tags].map(({ name }) => name)), 100)
  }
}

function keysOf(tag: DbTags) {
  const pageId = tag.getPageUuid()
  return pageId ? [tag.name, pageId, tag.getCategoryUniqueId()] : [tag.name]
}
