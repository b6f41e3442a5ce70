import { readWords } from './read-words.ts'

/** What a thread of its own runs. */
export default (words: Parameters<typeof readWords>) => readWords(...words)
