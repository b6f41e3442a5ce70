import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { serveDatabase } from '#app/store/serve.ts'

serveDatabase(() => Promise.all([import('./schema.ts'), import('#app/data/words/pinyin-later.ts'), import('#app/data/document/join-later.ts')]))

/** When the first page is there, the table of readings comes too, so that the first new tag needn't wait for it. */
async function loadReadings() {
  await clock.sleep(5000)
  await import('#app/data/words/pinyin.ts')
}
loadReadings().catch((error) => debugLog('The readings could not be loaded', { error, tag: 'store' }))
