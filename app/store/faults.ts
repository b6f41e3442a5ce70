import { isQuotaError, noRoom, StorageError } from '#app/base/storage-error.ts'

/** A part of the file can't be read. What can is saved when the file is opened again. */
export class DamagedFile extends StorageError {
  constructor(cause?: unknown) {
    super('有一部分记录读不出来了。重新打开应用，就会修复。', { cause })
  }
}

const codes = { io: 10, corrupt: 11, full: 13, constraint: 19, notADatabase: 26 }

/** SQLite's result code; nothing when the error comes from elsewhere. */
function codeOf(error: unknown) {
  const { resultCode, errcode } = error as { resultCode?: number; errcode?: number }
  const code = resultCode ?? errcode
  return code === undefined ? undefined : code & 0xff
}

/** What the user can understand of an error of the file; `fileFault` is what the last file call failed with. */
export function explain(error: unknown, fileFault?: unknown): unknown {
  const code = codeOf(error)
  if (code === codes.full || (code === codes.io && isQuotaError(fileFault))) return noRoom(error)
  if (code === codes.corrupt || code === codes.notADatabase) return new DamagedFile(error)
  if (code !== codes.io) return error
  return new StorageError('手机上的记录读写不了。请重新打开应用，再试一次。', { cause: fileFault ?? error })
}

/** The row itself is wrong, not the file that was to take it. */
export const isRefusedRow = (error: unknown) =>
  codeOf(error) === codes.constraint || [TypeError, SyntaxError, RangeError].some((type) => error instanceof type)
