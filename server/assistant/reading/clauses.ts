export interface Clause {
  text: string
  /** Counts the sentences of a line. */
  sentence: number
}

const sentence = /[^。！!？?…]+[？?]?/g
/** A comma between digits belongs to the number. */
const comma = /[，；;～~]|,(?!\d{3}(?!\d))|(?<!\d),/

export const linesOf = (text: string) => text.split(/\r?\n/).map(clausesOf)

const clausesOf = (line: string): Clause[] =>
  (line.match(sentence) ?? []).flatMap((words, index) =>
    words
      .split(comma)
      .map((clause) => ({ text: clause.trim(), sentence: index }))
      .filter((clause) => clause.text),
  )
