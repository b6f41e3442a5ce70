/*
 * Holds the place of the joining code until two changes of one document meet, then throws a NotYet
 * with the import of join-documents.ts, which registers its own function on loading.
 */
import { setJoinTexts } from '#app/store/merge.ts'
import { NotYet } from '#app/store/procedure.ts'
import { areDocuments } from './document.ts'

setJoinTexts(({ ours, theirs }) => {
  if (!areDocuments(ours, theirs)) return undefined
  throw new NotYet(import('./join-documents.ts'))
})
