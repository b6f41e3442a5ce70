import { serveDatabase } from '#app/store/serve.ts'

serveDatabase(() => import('./schema.ts'))
