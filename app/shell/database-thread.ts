/** Started by the very first script: reading the file takes longest, and needs nothing else. */
export const databaseThread = new Worker(new URL('./database-worker.ts', import.meta.url), {
  type: 'module',
  name: 'database',
})
