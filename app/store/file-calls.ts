let fault: unknown

/** What the last failed file call said: SQLite itself only tells that there was one. */
export const lastFileFault = () => fault

/**
 * A phone without room writes a part, and some browsers answer a failure with a huge number: SQLite would go on with
 * what it then has. From here on each file call of this thread does the whole or throws; only a read may stop at the
 * file's end.
 */
export function demandWholeCalls() {
  const calls = FileSystemSyncAccessHandle.prototype
  const { read, write, truncate } = calls
  calls.read = function (buffer, options) {
    const count = noting(() => read.call(this, buffer, options))
    const isAtEnd = () => count < buffer.byteLength && (options?.at ?? 0) + count >= this.getSize()
    return count === buffer.byteLength || isAtEnd() ? count : refuse(count)
  }
  calls.write = function (buffer, options) {
    const count = noting(() => write.call(this, buffer, options))
    return count === buffer.byteLength ? count : refuse(count, count < buffer.byteLength ? 'QuotaExceededError' : undefined)
  }
  calls.truncate = function (size) {
    noting(() => truncate.call(this, size))
  }
}

function noting<T>(call: () => T): T {
  try {
    return call()
  } catch (error) {
    fault = error
    throw error
  }
}

const refuse = (count: number, name?: string) =>
  noting((): never => {
    throw new DOMException(`A file call did ${count} bytes instead of the whole`, name)
  })
