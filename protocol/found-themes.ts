import { remember } from './remember.ts'

/** A theme that a record's words name, with the word that does. */
export type NamedTheme = readonly [pageId: string, word: string]

interface Filed {
  text: string
  /** What stands behind it and isn't read any more. */
  rest?: string
  /** The page ids of its themes. */
  pages: readonly string[]
  /** Its attribute of this name, which remembers what was found in its words. */
  found: unknown
}

/**
 * Files a record under what its words name by now. What somebody has chosen or taken off himself stays as it is, and so
 * does what was filed for a word that still stands there, whatever the theme is called since.
 */
export function fileAnew({ text, rest = '', pages, found }: Filed, named: readonly NamedTheme[], isWanted: boolean) {
  const { themes, filed } = foundThemes(found)
  const [words, own, says] = [new Map(named), new Set(pages), readerOf(text)]
  const earlier = filed.filter(([page]) => own.has(page))
  const left = new Map(earlier.filter(([page, word]) => words.has(page) || says(word) || rest.includes(word)))
  const removed = earlier.flatMap(([page]) => (left.has(page) ? [] : page))
  const added = named.filter(([page]) => isWanted && !themes.has(page) && !own.has(page))
  const read = themes.union(new Set(isWanted ? words.keys() : [])).difference(new Set(removed))
  const now = [...[...left].map(([page, word]) => [page, words.get(page) ?? word]), ...added]
  return {
    removed,
    added: added.map(([page]) => page),
    found: { ...(read.size && { themes: [...read] }), ...(now.length && { filed: Object.fromEntries(now) }) },
  }
}

/**
 * `themes` are all that were read: one of them that isn't the record's any more was taken off by hand. `filed` are those
 * under which it was filed for its words alone, each with its word. Phones may send anything.
 */
function foundThemes(found: unknown) {
  const { themes, filed } = Object(found)
  const words = Object.entries(Object(filed)).map(([page, word]): NamedTheme => [page, String(word)])
  return { themes: new Set(Array.isArray(themes) ? themes.map(String) : []), filed: words }
}

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** Tells whether a text says a word: 同学习惯了 says nothing of 学习, 大家 nothing of 家, nor "start" of "art". */
export function readerOf(text: string) {
  let bounds: Set<number> | undefined
  return remember((word) => {
    if (!word || !text.includes(word)) return false
    bounds ??= new Set([...segmenter.segment(text)].map(({ index }) => index)).add(text.length)
    const mustBeWhole = /^(?:.|\w+)$/u.test(word)
    for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
      const [begins, ends] = [bounds.has(at), bounds.has(at + word.length)]
      if (mustBeWhole ? begins && ends : begins || ends) return true
    }
    return false
  })
}
