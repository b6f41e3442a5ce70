/** What a record remembers of the themes that its words name, by their page ids. */
export interface FoundThemes {
  /** All that were read; one of them that isn't the record's any more was taken off by hand. */
  themes?: readonly string[]
  /** Those under which it was filed for its words alone. */
  filed?: readonly string[]
}

/** Files a record under what its words name by now. What somebody has chosen or taken off himself stays as it is. */
export function fileAnew(pages: readonly string[], named: readonly string[], before: FoundThemes) {
  const { themes = [], filed = [] } = before
  const removed = pages.filter((page) => filed.includes(page) && !named.includes(page))
  const added = named.filter((page) => !themes.includes(page) && !pages.includes(page))
  const stillFiled = [...filed.filter((page) => pages.includes(page) && named.includes(page)), ...added]
  const found: FoundThemes = { ...(named.length > 0 && { themes: named }), ...(stillFiled.length > 0 && { filed: stillFiled }) }
  return { removed, added, found }
}
