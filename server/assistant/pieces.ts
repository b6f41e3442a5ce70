import { sleep, type World } from '../world.ts'

const pieceLength = 6
const pause = 80
/** A long text comes in longer pieces, not for longer. */
const mostPieces = 100

/** A text as somebody writes it, a few characters at a time. */
export async function* writing(world: World, text: string) {
  const characters = [...text]
  const length = Math.max(pieceLength, Math.ceil(characters.length / mostPieces))
  for (let start = 0; start < characters.length; start += length) {
    await sleep(world, pause)
    yield characters.slice(start, start + length).join('')
  }
}
