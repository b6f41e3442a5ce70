import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { createRow, type RowValues } from '#app/store/row-values.ts'
import { replace, takeIds } from '../sync/merge-rows.ts'

interface Uploaded {
  localId: number
  /** The time of the version that was sent. */
  sentAt?: string
  version: RowValues
}

/** The server's version stands, unless the record was changed while it travelled: then it goes up again. */
export const settleUpload = defineProcedure('settleUpload', (tx, { localId, sentAt, version }: Uploaded) => {
  const stored = tx.get(dbFileInfos, localId)
  if (!stored) return
  const settle = stored.updatedAt === sentAt ? replace : takeIds
  settle(tx, stored, createRow(dbFileInfos, version))
})
