import { startedWorker } from '#app/store/started-worker.ts'

/** Started by the very first script: reading the file takes longest, and needs nothing else. */
export const databaseThread = startedWorker(
  new Worker(new URL('./database-worker.ts', import.meta.url), { type: 'module', name: 'database' }),
)
