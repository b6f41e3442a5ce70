import { defineProcedure } from '#app/store/procedure.ts'
import { dbChatLogs } from './db-chat-logs.ts'

/** An answer that has come whole stays, even if the server's row comes only with the next link. */
export const keepAnswer = defineProcedure('keepAnswer', (tx, { uuid, context }: { uuid: number; context: string }) => {
  const answer = tx.first(dbChatLogs.where({ uuid }))
  if (answer?.isAwaited) tx.put(Object.assign(answer, { context }))
})
