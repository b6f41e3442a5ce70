import { NotYet } from '#app/store/procedure.ts'
import { setReadCharacters } from './name-words.ts'

// The table is large, and the first page never asks for it: only a write of a tag waits for it.
setReadCharacters(() => {
  throw new NotYet(import('./pinyin.ts'))
})
