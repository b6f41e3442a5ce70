import '#app/shell/database-thread.ts'

// The database starts while the rest is still loading.
const { start } = await import('#app/shell/main.ts')
await start()
// Only now: keeping all files for later would hold up the first page.
if (import.meta.env.PROD) void navigator.serviceWorker?.register('/service-worker.js')
