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

  addPage() {
    this.userPages = [...new Set([...this.userPages, ...builtInPages])]
  }

  removePage(name: string) {
    if (builtInPages.includes(name)) return
    this.userPages = this.userPages.filter((page) => page !== name)
    this.hideUserPages = this.hideUserPages.filter((page) => page !== name)
  }

  contains(name: string) {
    return this.userPages.includes(name) || this.hideUserPages.includes(name)
  }

  savePages(pages: readonly DbTags[]) {
    this.userPages = pages.map(({ name }) => name)
  }
}
registerType(ThimbrelNotesPages)

const readNames = (json: unknown) => [...new Set(toList(json, String))]

/** A change of the list is stored by `calendar.setAttrObj(pages)` and a save of the calendar. */
export function getThemePages(calendar: DbAppsCalendar): ThimbrelNotesPages {
  const pages = calendar.findAttr(ThimbrelNotesPages) ?? new ThimbrelNotesPages()
  pages.calendar = calendar
  return pages
}

export const getAllThemes = (calendar: DbAppsCalendar) => getThemePages(calendar).getAllTheme()
