/*
 * Ties the names of growth requests to the names of their responses and to the functions that
 * answer them. The list of tasks and the choice of a dress-up go through `saving`; the other
 * answers don't.
 */
import { userWithId } from '../../accounts/users.ts'
import { type Handler, saving } from '../../socket/handler.ts'
import { applyDressUp, type Choice, listDressUp } from './dress-up.ts'
import { type LedgerPage, listCoins } from './ledger.ts'
import { levels } from './levels.ts'
import { listTasks } from './tasks.ts'

export const growthHandlers: Record<string, Handler> = {
  ReqLevelsList: { response: 'RespLevelsList', answer: () => ({ levels, version: 1 }) },
  ReqMyOperationsList: {
    response: 'RespMyOperationsList',
    // Listing needs `saving` because the first request of a day inserts that day's tasks. The card
    // is read from the user, who must exist.
    answer: (connection) => ({
      operations: saving(connection, () => listTasks(connection)),
      membership_card: userWithId(connection.server, connection.userId)!.membership_card,
    }),
  },
  ReqQuenletRecordsList: {
    response: 'RespQuenletRecordsList',
    answer: (connection, page: LedgerPage) => listCoins(connection, page),
  },
  ReqDressUp: { response: 'RespDressUp', answer: listDressUp },
  ReqApplyDressUp: {
    response: 'ResponseUserCard',
    answer: (connection, choice: Choice) => saving(connection, () => applyDressUp(connection, choice)),
  },
}
