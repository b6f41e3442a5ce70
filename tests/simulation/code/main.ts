export { startDatabase } from './database.ts'
export { startPage } from './page.ts'
export { startSync } from './sync.ts'
