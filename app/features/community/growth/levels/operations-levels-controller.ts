/*
 * Loads the table of levels and tells which of them the user has reached. The page starts the
 * loading through its table, whose callback fills the levels from the phone's cache or, if nothing
 * is there, from the server.
 */
import { getLoginUser } from '#app/data/user/db-user.ts'
import { BaseController } from '#app/kit/controller.ts'
import { loadOnceConnected } from '#app/kit/lists/load-once-connected.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { cacheFind, cacheSetObject } from '#app/store/db-cache.ts'
import { ReqLevelsList, RespLevelsList, type UserLevel } from './levels-messages.ts'

export class OperationsLevelsController extends BaseController {
  levels: UserLevel[] = []
  /** All come at once. */
  readonly table = new MoreRows(async () => {
    this.levels = (await requestLevelsList()).levels
    return false
  })

  override onInit() {
    loadOnceConnected(this, this.table)
    return this.table.load()
  }

  /** Everybody has reached the first one. */
  get currentLevel() {
    // Without a user, or with a level of 0, this is 1; a level of 3 stays 3.
    return Math.max(getLoginUser()?.freeLevel ?? 1, 1)
  }
}

/** Once it has come the table stays on the phone. */
async function requestLevelsList() {
  const known = await cacheFind(RespLevelsList)
  // A table that is found ends the search, and the server isn't asked.
  if (known) return known
  const reply = await WebSocketController.businessInstance.sendAsync(new ReqLevelsList(), RespLevelsList)
  // Thrown before anything is stored, so that a later attempt asks the server again.
  if (!reply) throw new Error('The server has not answered')
  await cacheSetObject(reply)
  return reply
}
