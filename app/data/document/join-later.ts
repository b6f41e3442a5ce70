import { setJoinTexts } from '#app/store/merge.ts'
import { NotYet } from '#app/store/procedure.ts'
import { documentIn } from './document.ts'

setJoinTexts(({ ours, theirs }) => {
  if (!documentIn(ours)?.length || !documentIn(theirs)?.length) return undefined
  throw new NotYet(import('./join-documents.ts'))
})
