import { eventBus } from '#app/base/events.ts'
import { toMap } from '#app/base/json.ts'
import { EventBoostrupComplated } from '#app/data/app-events/event-boostrup-complated.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { waitingFiles } from '#app/data/file/waiting-files.ts'
import { lastAgreed } from '#app/data/record/join-versions.ts'
import { DbUser, DbUserAttribute, getLoginUser } from '#app/data/user/db-user.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { isSame } from '#app/store/merge.ts'

/** Nobody shall be shown a picture that isn't there yet. */
let isFaceOnTheWay = false

/** Before it is complete, the answer to the greeting may still bring the user as he was. */
export const canSendProfile = () =>
  UserSession.instance.boostrupComplated && WebSocketController.businessInstance.isConnected

/** Sends what the user has changed about himself. It goes again later unless the server sends it back. */
export async function sendProfile() {
  const user = getLoginUser()
  if (!user || user.isSync || !canSendProfile()) return
  const before = user.agreed ? lastAgreed(user) : new DbUser()
  const isNewFace = user.avatar !== before.avatar
  isFaceOnTheWay = isNewFace && (await waitingFiles([user.avatar ?? ''])).length > 0
  const names = [
    ...(user.userName === before.userName ? [] : ['user_name']),
    ...(isNewFace && !isFaceOnTheWay ? ['avatar'] : []),
  ]
  const attribute = changedAttributes(user, before)
  const jsonFieldNames = names.length ? names : undefined
  if (jsonFieldNames || attribute)
    WebSocketController.businessInstance.changeSyncDb(user, undefined, { attribute, jsonFieldNames })
}

function changedAttributes(user: DbUser, before: DbUser) {
  const [known, now] = [before, user].map(({ attribute }) => toMap(attribute) ?? {})
  const changed = Object.entries(now!).filter(([key, value]) => !isSame(value, known![key]))
  if (!changed.length) return undefined
  const attribute = Object.fromEntries(changed)
  const { dateOfBirth } = DbUserAttribute
  return dateOfBirth in attribute ? { ...attribute, [dateOfBirth]: user.getDateOfBirth() } : attribute
}

/** What waits is sent whenever the server can be reached again, and a picture once it is there. */
export function followProfile() {
  for (const type of [EventBoostrupComplated, WebSocketStatusChange]) eventBus.on(type, sendProfile)
  dbFileInfos.watch(() => isFaceOnTheWay && sendProfile())
}
