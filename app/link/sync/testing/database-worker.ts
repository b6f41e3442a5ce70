/*
 * Serves the database from a worker, importing the schema through a callback.
 */
import { serveDatabase } from '#app/store/serve.ts'

serveDatabase(() => import('#app/shell/schema.ts'))
