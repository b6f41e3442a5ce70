/*
 * Works through the files that wait for upload, one at a time. A pass starts at the beginning,
 * when the file table changes and when the timer set by the last pass runs out. Each pass takes
 * due files until none is left, then sets a timer for the earliest syncAt. The outcome of an
 * upload is kept in the record's own flags and syncAt, and those decide what the next query finds.
 */
import { clock } from '#app/base/clock.ts'
import { Lifetime, type Cancel } from '#app/base/lifetime.ts'
import { getUserId, isLogin } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { millisecondsBetween, now } from '#app/base/time.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { saveAll } from '#app/store/row.ts'
import { isDue } from '../sync/next-try.ts'
import { Passes } from '../sync/passes.ts'
import { uploadFile } from './upload-file.ts'

/** Sends the files that wait, one after another, whenever nothing else is synced. */
export class UploadQueue extends Lifetime {
  private readonly isFree: () => boolean
  private readonly passes = new Passes(() => this.uploadDue())
  private isClosed = false
  private cancelLater?: Cancel

  constructor(isFree: () => boolean) {
    super()
    this.isFree = isFree
    this.own(dbFileInfos.watch(() => void this.passes.run()))
    this.own(() => this.cancelLater?.())
    // The loop looks at this between files, so an upload under way is still finished after
    // closing.
    this.own(() => void (this.isClosed = true))
    void this.begin()
  }

  private async begin() {
    await offerAgain().catch((error) => debugLog('Files wait as before', { error, tag: 'files' }))
    await this.passes.run()
  }

  private async uploadDue() {
    while (!this.isClosed && isLogin()) {
      // Asked anew each round, since a failed upload has stored a new syncAt in the meantime.
      const next = await waiting().where((file) => isDue(file)).first()
      if (!next) break
      if (this.isFree()) await uploadFile(next)
      else await clock.sleep(1000)
    }
    await this.comeBackLater()
  }

  private async comeBackLater() {
    const next = await waiting().min('syncAt')
    this.cancelLater?.()
    // Closing may happen during the query above, and a timer set after that would outlive the
    // queue. A file due in 5000 ms gives a delay of 5001, one that is 2000 ms overdue gives 1.
    if (next && !this.isClosed)
      this.cancelLater = clock.after(Math.max(millisecondsBetween(now(), next), 0) + 1, () => void this.passes.run())
  }
}

const ofUser = () => dbFileInfos.where({ isSync: false, isDelete: false, userId: getUserId() })

/** At a new connection nobody waits for what failed without a network, and what the server refused may be welcome. */
async function offerAgain() {
  const postponed = await waiting().where(({ syncAt }) => syncAt.atLeast(now())).find()
  const refused = await ofUser().where({ isUploadError: true }, (file) => isDue(file, { hours: 25 })).find()
  for (const info of postponed) info.syncAt = undefined
  // waiting() finds a record only when both flags are false.
  for (const info of refused) Object.assign(info, { isUploadError: false, isPermanentSync: false })
  await saveAll([...postponed, ...refused], { isSync: false, silent: true })
}

/** Files of private calendars and entries of the photo library stay on the phone. */
const waiting = () =>
  ofUser()
    .where({ isPermanentSync: false, isUploadError: false })
    .where(({ sourceType }) => sourceType.isNot(DbFileInfoSourceType.importAlbum))
    .where(({ storageMode }) => storageMode.is(StorageMode.cloud))
