/** A theme that a record's words name, with the word that does. */
export type NamedTheme = readonly [pageId: string, word: string]

interface Filed {
  text: string
  /** The page ids of its themes. */
  pages: readonly string[]
  /** Its attribute of this name, which remembers what was found in its words. */
  found: unknown
}

/**
 * Files a record under what its words name by now. What somebody has chosen or taken off himself stays as it is, and so
 * does what was filed for a word that still stands there, whatever the theme is called since.
 */
export function fileAnew({ text, pages, found }: Filed, named: readonly NamedTheme[], isWanted: boolean) {
  const { themes, filed } = foundThemes(found)
  const words = new Map(named)
  const earlier = filed.filter(([page]) => pages.includes(page))
  const left = earlier.filter(([page, word]) => words.has(page) || stands(word, text))
  const removed = earlier.filter((one) => !left.includes(one)).map(([page]) => page)
  const added = named.filter(([page]) => isWanted && !themes.includes(page) && !pages.includes(page))
  const read = [...new Set([...themes, ...(isWanted ? words.keys() : [])])].filter((page) => !removed.includes(page))
  const now = [...left.map(([page, word]) => [page, words.get(page) ?? word] as const), ...added]
  return {
    removed,
    added: added.map(([page]) => page),
    found: { ...(read.length && { themes: read }), ...(now.length && { filed: Object.fromEntries(now) }) },
  }
}

/**
 * `themes` are all that were read: one of them that isn't the record's any more was taken off by hand. `filed` are those
 * under which it was filed for its words alone, each with its word. Phones may send anything.
 */
function foundThemes(found: unknown) {
  const { themes, filed } = Object(found)
  const words = Object.entries(Object(filed)).map(([page, word]): NamedTheme => [page, String(word)])
  return { themes: Array.isArray(themes) ? themes.map(String) : [], filed: words }
}

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** Whether a text says a word: 同学习惯了 says nothing of 学习, 大家 nothing of 家, nor "start" of "art". */
export function stands(word: string, text: string) {
  if (!word || !text.includes(word)) return false
  const words = segmenter.segment(text)
  const isBetween = (at: number) => (words.containing(at)?.index ?? at) === at
  const mustBeWhole = /^(?:.|\w+)$/u.test(word)
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
    const [begins, ends] = [isBetween(at), isBetween(at + word.length)]
    if (mustBeWhole ? begins && ends : begins || ends) return true
  }
  return false
}
