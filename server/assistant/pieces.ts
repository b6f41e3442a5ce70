import { sleep, type World } from '../world.ts'

const pieceLength = 6
const pause = 80
/** A long text comes in longer pieces, not for longer. */
const mostPieces = 100

/** Words as somebody writes them, a few characters at a time. Those that come so are passed on at once. */
export async function* writing(world: World, words: AsyncIterable<string>) {
  let left = mostPieces
  for await (const text of words) {
    const characters = [...text]
    const length = Math.max(pieceLength, Math.ceil(characters.length / Math.max(left, 1)))
    for (let start = 0; start < characters.length; start += length, left--) {
      if (characters.length > length) await sleep(world, pause)
      yield characters.slice(start, start + length).join('')
    }
  }
}

/** As phones hear an answer to a record: "T:" opens a paragraph. Words that begin like such a sign are taken apart. */
export async function* inParagraphs(pieces: AsyncIterable<string>) {
  let [isBegun, sign] = [false, '']
  for await (const piece of pieces) {
    for (const [index, words] of piece.split(/\s*\n\s*/).entries()) {
      if (index && isBegun) sign = 'T:'
      if (!words) continue
      const isLikeSign = !sign && words[1] === ':'
      yield* isLikeSign ? [words[0]!, words.slice(1)] : [sign + words]
      ;[isBegun, sign] = [true, '']
    }
  }
}
