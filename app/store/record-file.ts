import { debugLog } from '#app/base/log.ts'
import { Database } from './database.ts'
import type { Engine } from './engine.ts'
import { DamagedFile } from './faults.ts'
import type { Pool } from './pool.ts'
import { rescue } from './rescue.ts'
import { restoreSchema } from './schema-copy.ts'
import { isUnfinished } from './tables.ts'

export interface OpenRecords {
  database: Database
  engine: Engine
  name: string
  /** The last file was damaged. This one has what could be read of it. */
  isRescued: boolean
}

/** All records lie in the file `records`; once that was damaged, in the one with the highest number. */
const pattern = /^records(\d*)$/

const numberOf = (name: string) => Number(pattern.exec(name)![1] || 1)

const newestFirst = (names: string[]) =>
  names.filter((name) => pattern.test(name)).sort((one, other) => numberOf(other) - numberOf(one))

/** The file opens while the schema is still loading. */
export async function openRecords(pool: Pool, schema: Promise<unknown>): Promise<OpenRecords> {
  removeUnfinished(pool)
  const [name = 'records', ...older] = newestFirst(pool.names)
  try {
    return { ...(await open(pool, name, schema)), isRescued: false }
  } catch (error) {
    if (!(error instanceof DamagedFile)) throw error
    debugLog('The file is damaged', { error, tag: 'store' })
  }
  await schema
  const next = `records${numberOf(name) + 1}`
  await replace(pool, name, next)
  // The damaged file stays until the next one is.
  for (const name of older) pool.remove(name)
  return { ...(await open(pool, next, schema)), isRescued: true }
}

/** The app may have ended in the middle of a rescue. */
function removeUnfinished(pool: Pool) {
  const [name, ...older] = newestFirst(pool.names)
  if (!name || !older.length) return
  const engine = pool.openDamaged(name)
  const isLeftOver = isReadable(() => isUnfinished(engine))
  engine.close()
  if (isLeftOver) pool.remove(name)
}

async function open(pool: Pool, name: string, schema: Promise<unknown>) {
  const engine = pool.open(name)
  try {
    await schema
    return { engine, name, database: await Database.open(engine) }
  } catch (error) {
    engine.close()
    throw error
  }
}

/** Without room for a second file everything stays as it is. */
async function replace(pool: Pool, name: string, next: string) {
  await pool.makePlace()
  const damaged = await openDamaged(pool, name)
  const fresh = pool.open(next)
  try {
    await rescue(damaged, fresh)
    fresh.close()
  } catch (error) {
    fresh.close()
    pool.remove(next)
    throw error
  } finally {
    damaged.close()
  }
}

async function openDamaged(pool: Pool, name: string) {
  const damaged = pool.openDamaged(name)
  if (isReadable(() => damaged.all('SELECT count(*) FROM sqlite_schema'))) return damaged
  damaged.close()
  await restoreSchema(pool, name)
  return pool.openDamaged(name)
}

function isReadable(read: () => unknown) {
  try {
    return Boolean(read())
  } catch {
    return false
  }
}
