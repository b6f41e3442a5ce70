import { getUserId } from '#app/base/login.ts'
import { dbFileInfos } from './db-file-info.ts'
import { DbFileInfoSourceType } from './file-kinds.ts'
import { isFileUsed } from './file-uses.ts'
import { readLocalFile } from './local-copy.ts'

/**
 * The server gives up files that no record of its own has shown for weeks. One that a draft or an unsent record on this
 * phone still needs goes up again. What was taken out of an album is gone for good.
 */
export async function keepNeededFiles(uuids: readonly number[]) {
  const givenUp = await dbFileInfos
    .where({ userId: getUserId(), isDelete: true, isSync: true })
    .where(({ uuid }) => uuid.isIn(uuids), ({ sourceType }) => sourceType.isNot(DbFileInfoSourceType.photo))
    .find()
  for (const info of givenUp) {
    const { userId, uniqueNumber = 0 } = info
    if (!(await readLocalFile(info)) || !(await isFileUsed({ userId, uniqueNumber }))) continue
    Object.assign(info, { isDelete: false, isPermanentSync: false, sentBytes: 0 })
    await info.save()
  }
}
