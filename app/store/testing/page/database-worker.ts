/*
 * Serves the store's database from a worker, with the diary collection.
 */
import { serveDatabase } from '#app/store/serve.ts'

serveDatabase(() => import('../diary.ts'))
