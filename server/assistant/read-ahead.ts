import { fileURLToPath } from 'node:url'
import { Piscina } from 'piscina'
import { oneOfEach } from '../http/at-once.ts'
import type { Words } from './mind.ts'
import type { Findings } from './reading/findings.ts'
import { readWords } from './reading/read-words.ts'

/** Letters that are read within a few milliseconds. */
export const fewLetters = 500

const thread = new Piscina<Words, Findings>({
  filename: fileURLToPath(new URL('./reading/thread.ts', import.meta.url)),
  minThreads: 0,
  maxThreads: 1,
  idleTimeout: 600_000,
})

/** What was found, until it is asked for. */
const found = new Map<string, Findings>()
const mostFound = 50

const inTurn = oneOfEach()

/** A long text is read in a thread of its own before it is stored, as nobody is served while something is stored. */
export async function readAhead(userId: number, words: Words) {
  if (words[0].length <= fewLetters) return
  found.set(JSON.stringify(words), await inTurn(userId, () => thread.run(words)))
  if (found.size > mostFound) found.delete(found.keys().next().value!)
}

export function findingsOf(words: Words) {
  if (words[0].length <= fewLetters) return readWords(...words)
  const key = JSON.stringify(words)
  const known = found.get(key)
  found.delete(key)
  return known ?? readWords(...words)
}
