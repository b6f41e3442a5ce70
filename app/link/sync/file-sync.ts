import type { Cancel } from '#app/base/lifetime.ts'

/** What the sync worker does for files beside the tables. */
interface FileSync {
  /** Fetches new file records and answers how many the server still has. */
  syncPhotos(): Promise<number>
  /** Uploads the waiting files, one after another, whenever `isFree` allows it; runs until cancelled. */
  uploadWaiting(isFree: () => boolean): Cancel
}

const noFiles: FileSync = { syncPhotos: async () => 0, uploadWaiting: () => () => {} }

let current = noFiles

export const fileSync = () => current

export function provideFileSync(files: FileSync) {
  current = files
}
