import { dbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { DbChatSession } from '#app/data/chat/db-chat-session.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import type { Transaction } from '#app/store/transaction.ts'

/**
 * Messages know their talk by its id alone. When that is about to change, for the server has lost the talk and another one
 * has the id, they go along.
 */
export function renumberTalk(tx: Transaction, row: SyncDbInterface, remoteId?: number) {
  if (!(row instanceof DbChatSession)) return
  const { talkId } = row
  const next = DbChatSession.talkIdOf({ uuid: row.uuid, remoteId })
  if (talkId === next) return
  for (const log of tx.find(dbChatLogs.where({ chatSessionId: talkId, ownerId: row.userId }))) {
    // The server has lost them, too. What was never there goes up with its question.
    const marks = log.remoteId ? { remoteId: undefined, isSync: false, isPermanentSync: false } : {}
    tx.put(Object.assign(log, marks, { chatSessionId: next }))
  }
}
