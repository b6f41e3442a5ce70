/*
 * Maps route names to the two pages of the chat, the conversation and the list of sessions. Each
 * entry is a function that imports the controller when called, while the view has an import of its
 * own.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const liveChat = async () => {
  const { LiveChatController } = await import('./conversation/live-chat-controller.ts')
  return definePage({
    name: 'live-chat',
    controller: LiveChatController,
    view: () => import('./conversation/LiveChatView.vue'),
  })
}

const sessionList = async () => {
  const { SessionListController } = await import('./sessions/session-list-controller.ts')
  return definePage({
    name: 'session-list',
    controller: SessionListController,
    view: () => import('./sessions/SessionListView.vue'),
  })
}

/**
 * The names carry meaning elsewhere: showLiveChat recognises an open conversation by the ending
 * '/live-chat', and openSessions adds '/session-list' to the current name, so a new conversation
 * route needs a matching list route.
 */
export const pages: NamedPages = {
  '/home/live-chat': liveChat,
  '/home/big-event/live-chat': liveChat,
  '/home/big-event/qa/session-list/live-chat': liveChat,
  '/home/live-chat/session-list': sessionList,
  '/home/live-chat/live-session-list': sessionList,
  '/home/big-event/live-chat/session-list': sessionList,
  '/home/big-event/qa/session-list': sessionList,
  '/home/pelloqSessionList': sessionList,
  '/session-list': sessionList,
}
