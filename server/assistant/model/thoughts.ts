const [opening, closing] = ['<think>', '</think>']

/** Some models write down first what they think. That is no part of the answer. */
export async function* withoutThoughts(pieces: AsyncIterable<string>) {
  let held: string | undefined = ''
  for await (const piece of pieces) {
    if (held === undefined) {
      yield piece
      continue
    }
    held = (held + piece).trimStart().replace(/^<think>[^]*?<\/think>\s*/, '')
    // They may be long: what is still to come needs no more than their end.
    if (held.startsWith(opening)) held = opening + held.slice(opening.length).slice(-closing.length)
    else if (!opening.startsWith(held)) {
      yield held
      held = undefined
    }
  }
}
