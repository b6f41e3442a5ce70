import { add, now } from '#app/base/time.ts'
import { staysHere } from '#app/data/record/storage-mode.ts'
import { saveAll } from '#app/store/row.ts'
import { dbFileInfos, type DbFileInfo } from './db-file-info.ts'
import { readReference } from './file-reference.ts'

/** Files of other phones aren't on this one, and need nothing from it. */
export async function waitingFiles(references: readonly string[]): Promise<DbFileInfo[]> {
  const files = await Promise.all(references.map(fileNamed))
  return files.filter((info) => info !== undefined).filter(({ isSync }) => !isSync)
}

/**
 * The server drops the files of a post that was deleted, though one that is still being written may show them, too: then
 * they go up once more.
 */
export async function reviveDropped(references: readonly string[]) {
  const names = references.flatMap((reference) => readReference(reference) ?? [])
  const all = await Promise.all(names.map(({ userId, uniqueNumber }) => dbFileInfos.where({ uniqueNumber, userId }).find()))
  const dropped = all.flat().filter(({ isDelete, isSync }) => isDelete && isSync)
  for (const file of dropped) Object.assign(file, { isDelete: false, isPermanentSync: true, sentBytes: 0, progress: undefined })
  await saveAll(dropped)
  return dropped
}

/** Those that will reach the server by themselves: neither refused nor private ones. */
export async function filesOnTheWay(references: readonly string[]) {
  const files = await waitingFiles(references)
  return files.filter(({ isPermanentSync, storageMode }) => !isPermanentSync && !staysHere(storageMode))
}

/**
 * When a text that shows these files asks again whether it may go up; nothing when it may. Others shall have the files
 * before it, but what somebody has written waits for a minute at most.
 */
export async function waitForFiles(references: readonly string[], writtenAt = now()) {
  const isPatient = now() < add(writtenAt, { minutes: 1 })
  const isWaiting = isPatient && (await filesOnTheWay(references)).length > 0
  return isWaiting ? add(now(), { seconds: 3 }) : undefined
}

/** By the address that entries keep of it. */
export async function fileNamed(reference: string) {
  const { userId, uniqueNumber } = readReference(reference) ?? {}
  return uniqueNumber ? dbFileInfos.where({ uniqueNumber, userId, isDelete: false }).first() : undefined
}
