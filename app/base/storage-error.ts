/** This phone could not store or read something. The text is for the user. */
export class StorageError extends Error {
  override name = 'StorageError'
}

export const noRoom = (cause: unknown) =>
  new StorageError('手机的存储空间满了。已有的记录都还在，腾出一些空间后再试一次。', { cause })

/** The browser has a name for it, but no words for the user. */
export const isQuotaError = (error: unknown) => (error as Error | undefined)?.name === 'QuotaExceededError'

export const explainQuota = (error: unknown) => (isQuotaError(error) ? noRoom(error) : error)

/** By its name: most of them come from another thread. */
export const isStorageError = (error: unknown): error is StorageError =>
  (error as Error | undefined)?.name === 'StorageError'

/** Why something was not saved, where the phone knows it. */
export const reasonOf = (error: unknown, otherwise: string) => (isStorageError(error) ? error.message : otherwise)
