/*
 * Decides whether a conversation gets a new page or takes over the one on top of the navigation
 * stack. The way given by the caller matters only for a new page.
 */
import type { DbChatSession } from '#app/data/chat/db-chat-session.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { topEntry } from '#app/kit/navigation/stack.ts'
import { talkOf, type LiveChatArguments } from './conversation/live-chat-arguments.ts'
import type { LiveChatController } from './conversation/live-chat-controller.ts'

interface Way {
  prevController?: BaseController
  routeName?: '/home/live-chat' | '/home/big-event/live-chat' | '/home/big-event/qa/session-list/live-chat'
}

/** Opens the conversation; where one is open already, it changes there. */
export function showLiveChat(talk: LiveChatArguments, { prevController, routeName = '/home/live-chat' }: Way = {}) {
  const top = topEntry()
  // Only the top entry counts: a conversation further down is left alone, and a top page without a
  // controller leads to a new one.
  const open = top?.name.endsWith('/live-chat') && (top.controller as LiveChatController | undefined)
  if (open) open.resetSession(talk)
  else void toNamed(routeName, { prevController, argv: talk })
}

export const showLiveChatForSession = (session: DbChatSession, way?: Way) => showLiveChat(talkOf(session), way)
