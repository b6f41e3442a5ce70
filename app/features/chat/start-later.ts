/*
 * Registers two listeners on the business socket, one for calls and one for conversations. Both
 * look up the session by the id in the message and do nothing if none is found.
 */
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { getChatSession } from '#app/services/chat/chat-service.ts'
import { ChatStartRequest, PhoneCallRequest } from '#app/services/chat/messages/chat.ts'
import { showPhoneCallForSession } from './call/phone-call.ts'
import { showLiveChatForSession } from './show-live-chat.ts'

/** From now on the assistant can call, and begin a conversation. */
export function start() {
  const socket = WebSocketController.businessInstance
  socket.addListener(PhoneCallRequest, async ({ chatSessionId }) => {
    const session = await getChatSession(chatSessionId)
    if (session) await showPhoneCallForSession(session)
  })
  socket.addListener(ChatStartRequest, async ({ chatSessionId }) => {
    const session = await getChatSession(chatSessionId)
    // The route applies only if no conversation is on top; otherwise that one changes to this
    // session.
    if (session) showLiveChatForSession(session, { routeName: '/home/big-event/live-chat' })
  })
}
