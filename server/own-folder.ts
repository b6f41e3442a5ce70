import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { refuseUnless } from './refusal.ts'

const busy = 5

/**
 * Keeps every other server out of the folder: each would keep its phones apart from the other's. The system ends the lock
 * with the process, however that ends, so no file has to be cleaned up. Gives what ends it earlier.
 */
export function takeFolder(folder: string) {
  const lock = new DatabaseSync(join(folder, 'in-use'))
  refuseUnless(isFree(lock), `Another server works with the folder ${folder}: stop that one, or set DATA_DIR to another folder.`)
  return () => lock.close()
}

function isFree(lock: DatabaseSync) {
  try {
    lock.exec('BEGIN EXCLUSIVE')
    return true
  } catch (error) {
    if ((error as { errcode?: number }).errcode !== busy) throw error
    return false
  }
}
