import { toList, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { tagNamed, tagsOfType } from './calendar-tags.ts'
import type { DbTags } from './db-tags.ts'
import { builtInPages } from './default-themes.ts'
import { getPageTags } from './page-tags.ts'
import { DbTagType } from './tag-keys.ts'

const diary = '日记'

/** Which pages a calendar's notes have, and in which order. It is kept among the calendar's attributes. */
export class ThimbrelNotesPages {
  static readonly typeName = 'ThimbrelNotesPages'
  /** All names, hidden ones included. */
  userPages: string[] = [...builtInPages]
  hideUserPages: string[] = []
  calendar!: DbAppsCalendar

  static fromJson(json: JsonMap) {
    return Object.assign(new ThimbrelNotesPages(), {
      userPages: json.userPages ? readNames(json.userPages) : [...builtInPages],
      hideUserPages: readNames(json.hideUserPages),
    })
  }

  toJson(): JsonMap {
    return { userPages: this.userPages, hideUserPages: this.hideUserPages }
  }

  /** The pages' tags; pages without one get it. */
  async getPages(choice?: { includeHidden?: boolean }): Promise<DbTags[]> {
    await getPageTags(this.calendar, this.userPages)
    return this.knownPages(choice)
  }

  /** The tags that are there, at once: in the order of the pages, then the topics that have no place among them yet. */
  knownPages({ includeHidden = false } = {}): DbTags[] {
    const listed = this.userPages.flatMap((name) => tagNamed(this.calendar.uuid, name) ?? [])
    const others = tagsOfType(this.calendar.uuid, DbTagType.userTheme).filter((tag) => !listed.includes(tag))
    return [...listed, ...others].filter(({ name }) => includeHidden || !this.hideUserPages.includes(name))
  }

  /** The tags under which records are filed when their text names them. */
  async getAllTheme(): Promise<DbTags[]> {
    const own = (await this.getPages()).filter(({ name }) => !builtInPages.includes(name))
    const names = new Set([...builtInPages, ...own.map(({ name }) => name)])
    const fixed = tagsOfType(this.calendar.uuid, DbTagType.fixedTheme).filter(({ name }) => !names.has(name))
    return [...own, ...fixed]
  }

  /** The diary's tag. */
  async getPageTag(): Promise<DbTags> {
    return (await getPageTags(this.calendar, [diary]))[0]!
  }

  /** In the place of the page that had another name before, else last. */
  putPage(name: string, before = name) {
    const rename = (names: readonly string[]) => [...new Set(names.map((page) => (page === before ? name : page)))]
    this.userPages = [...new Set([...rename(this.userPages), name])]
    this.hideUserPages = rename(this.hideUserPages)
  }

  removePage(name: string) {
    if (builtInPages.includes(name)) return
    this.userPages = this.userPages.filter((page) => page !== name)
    this.hideUserPages = this.hideUserPages.filter((page) => page !== name)
  }

  /** It keeps its place. */
  toggleHidden(name: string) {
    const others = this.hideUserPages.filter((page) => page !== name)
    this.hideUserPages = others.length < this.hideUserPages.length ? others : [...others, name]
  }

  contains(name: string) {
    return this.userPages.includes(name) || this.hideUserPages.includes(name)
  }
}
registerType(ThimbrelNotesPages)

const readNames = (json: unknown) => [...new Set(toList(json, String))]

/** What the calendar has now; `changeThemePages` changes it. */
export function getThemePages(calendar: DbAppsCalendar): ThimbrelNotesPages {
  const pages = calendar.findAttr(ThimbrelNotesPages) ?? new ThimbrelNotesPages()
  pages.calendar = calendar
  return pages
}

/** Answers whether there is something to save. */
export function changeThemePages(calendar: DbAppsCalendar, change: (pages: ThimbrelNotesPages) => void) {
  const pages = ThimbrelNotesPages.fromJson(getThemePages(calendar).toJson())
  const before = JSON.stringify(pages)
  change(pages)
  const isChanged = JSON.stringify(pages) !== before
  if (isChanged) calendar.setAttrObj(pages)
  return isChanged
}

export const getAllThemes = (calendar: DbAppsCalendar) => getThemePages(calendar).getAllTheme()
