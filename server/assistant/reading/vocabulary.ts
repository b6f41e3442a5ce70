interface FoundWord<Meaning> {
  word: string
  meaning: Meaning
  start: number
  end: number
}

/** Words and what they stand for. */
export class Vocabulary<Meaning> {
  private readonly meanings: Map<string, Meaning>
  private readonly anyWord: RegExp

  constructor(entries: (readonly [word: string, meaning: Meaning])[]) {
    this.meanings = new Map(entries.map(([word, meaning]) => [word.toLowerCase(), meaning]))
    const longestFirst = [...this.meanings.keys()].sort((one, other) => other.length - one.length)
    this.anyWord = new RegExp(longestFirst.join('|'), 'gi')
  }

  isIn(text: string) {
    return text.search(this.anyWord) >= 0
  }

  /** In the order of the text; none within another. */
  findIn(text: string): FoundWord<Meaning>[] {
    return [...text.matchAll(this.anyWord)].map(({ 0: word, index }) => ({
      word,
      meaning: this.meanings.get(word.toLowerCase())!,
      start: index,
      end: index + word.length,
    }))
  }
}

/** A pattern for any of these words, which have blanks between them: 想 打算 [明后]天 */
export const anyOf = (words: string) => `(?:${words.split(' ').join('|')})`
export const saysAny = (words: string) => new RegExp(anyOf(words))

/** By name, further words for it with spaces between. */
export type Names = Record<string, string>

/** Each word with the name that it stands for. */
export const wordsOf = (names: Names) =>
  Object.entries(names).flatMap(([name, others]) =>
    [name, ...others.split(' ')].filter((word) => word).map((word) => [word, name] as const),
  )
