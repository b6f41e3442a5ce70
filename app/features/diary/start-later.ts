import { draftsNamed } from '#app/store/db-drafts.ts'
import { storeLeft } from './store-left.ts'

/** What was being written when the app ended is found on its day, and on the family's phones, before anybody opens the diary. */
export const start = () => (draftsNamed('diary ').length ? storeLeft() : undefined)
