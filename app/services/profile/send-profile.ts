import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { now } from '#app/base/time.ts'
import { EventBoostrupComplated } from '#app/data/app-events/event-boostrup-complated.ts'
import { filesOnTheWay } from '#app/data/file/waiting-files.ts'
import { lastAgreed } from '#app/data/record/join-versions.ts'
import { DbUser, getLoginUser } from '#app/data/user/db-user.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { getMainCalendar } from '../calendars/user-calendars.ts'
import { ReqUnreadMessage, RespUnreadMessageList } from '../messages/unread-messages.ts'
import { ReqGuidChangeUserProfile } from './profile-request.ts'

let lastSent: Promise<unknown> = Promise.resolve()

/** Sends what the user has changed about himself. It counts as unsent until it has arrived, and goes again later. */
export const sendProfile = () => (lastSent = lastSent.then(sendChanges, sendChanges))

async function sendChanges() {
  const user = getLoginUser()
  // The answer to the greeting may still bring the user as he was.
  const isReady = UserSession.instance.boostrupComplated && WebSocketController.businessInstance.isConnected
  if (!user || user.isSync || !isReady) return
  const { updatedAt } = user
  const before = user.agreed ? lastAgreed(user) : new DbUser()
  const isToldAll = user.attribute === before.attribute
  const hasArrived = (await sendFace(user, before)) && (isToldAll || (await deliver(new ReqGuidChangeUserProfile(user))))
  if (!hasArrived || user.updatedAt !== updatedAt) return
  user.isSync = true
  await user.save({ isSync: false, only: ['isSync'] })
}

/** Name and picture, as far as they were changed here: another phone may have changed the other. */
async function sendFace(user: DbUser, before: DbUser) {
  const changed = (key: 'avatar' | 'userName') => (user[key] === before[key] ? '' : (user[key] ?? ''))
  const [avatar, userName] = [changed('avatar'), changed('userName')]
  if (!avatar && !userName) return true
  try {
    // Nobody shall be shown a picture that isn't there yet.
    for (const file of await filesOnTheWay([avatar])) await uploadNow(file)
    await (await UserProvider.instance.changeProfile(avatar, userName, { isBackground: true })).responseMessage()
    return true
  } catch (error) {
    debugLog('Name and picture were not sent', { error, tag: 'profile' })
    return false
  }
}

/** What waits is sent whenever the server can be reached again. */
export function followProfile() {
  for (const type of [EventBoostrupComplated, WebSocketStatusChange]) eventBus.on(type, sendProfile)
}

/** The server only answers when it refuses. As it takes one request after the other, the next answer tells. */
async function deliver(request: object) {
  const socket = WebSocketController.businessInstance
  const { token } = socket.send(request, { calendarId: getMainCalendar()?.remoteId })
  let isRefused = false
  const cancel = socket.addListenerToken(token, () => (isRefused = true))
  try {
    const answer = await socket.sendAsync(ReqUnreadMessage.of({ lastTime: now() }), RespUnreadMessageList)
    return answer !== undefined && !isRefused
  } catch (error) {
    debugLog('The profile was not sent', { error, tag: 'profile' })
    return false
  } finally {
    cancel()
  }
}
