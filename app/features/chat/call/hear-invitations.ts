/*
 * Lets a page listen on the business socket for calls and for conversations the assistant begins.
 * Both go through hear, which turns the session id in the message into a session and hands it to a
 * callback; the callback then imports the code that shows it.
 */
import type { DbChatSession } from '#app/data/chat/db-chat-session.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ChatStartRequest, PhoneCallRequest } from '#app/services/chat/messages/invitations.ts'

/** While this page is there the assistant can call, and begin a conversation. Nothing else is loaded for that yet. */
export function hearInvitations(page: BaseController) {
  hear(page, PhoneCallRequest, async (session) => {
    const { showPhoneCallForSession } = await import('./phone-call.ts')
    await showPhoneCallForSession(session, page)
  })
  hear(page, ChatStartRequest, async (session) => {
    const { showLiveChatForSession } = await import('../show-live-chat.ts')
    showLiveChatForSession(session, { prevController: page, routeName: '/home/big-event/live-chat' })
  })
}

function hear(page: BaseController, type: typeof ChatStartRequest, show: (session: DbChatSession) => Promise<void>) {
  const take = async ({ chatSessionId }: ChatStartRequest) => {
    const { getChatSession } = await import('#app/services/chat/chat-service.ts')
    const session = await getChatSession(chatSessionId)
    // An id for which no session is found is passed over silently.
    if (session) await show(session)
  }
  // Owned by the page, so that the listener goes when the page does and never shows anything on
  // behalf of a closed one.
  page.own(WebSocketController.businessInstance.addListener(type, take))
}
