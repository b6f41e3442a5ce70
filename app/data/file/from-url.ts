import { DbFileInfo, dbFileInfos } from './db-file-info.ts'
import { DbFileInfoSourceType } from './file-kinds.ts'
import { readReference, toNetworkAddress } from './file-reference.ts'

/** The record of the file that an entry names by its address, if this phone has it. */
async function findFileInfo(reference: string): Promise<DbFileInfo | undefined> {
  const { userId, uniqueNumber } = readReference(reference) ?? {}
  return uniqueNumber ? dbFileInfos.where({ userId, uniqueNumber }).first() : undefined
}

/** A record for any address; one that stands for a file elsewhere is never saved. */
export const fromUrl = async (reference: string): Promise<DbFileInfo> =>
  (await findFileInfo(reference)) ??
  new DbFileInfo(DbFileInfoSourceType.networkImage, { networkUri: toNetworkAddress(reference) })
