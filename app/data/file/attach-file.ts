import type { DbFileInfo } from './db-file-info.ts'

/** One picture or film of a page that is being written: a file that was added there, or the address of one that its record shows. */
export class AttachFile {
  /** One file may stand on a page twice. */
  readonly id = Symbol()
  readonly of: DbFileInfo | string

  constructor(of: DbFileInfo | string) {
    this.of = of
  }

  get file() {
    return typeof this.of === 'string' ? undefined : this.of
  }

  /** How much is on the server, 0 to 1; nothing for what was there before. */
  get progress() {
    return this.file?.progress
  }

  getNetworkUri() {
    return typeof this.of === 'string' ? this.of : this.of.getNetworkUri()
  }
}
