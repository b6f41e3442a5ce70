/*
 * Keeps a live list of the calendar's sessions and opens the one that is chosen. The query
 * replaces the whole array whenever it delivers, so the page follows changes without asking again.
 */
import { chatSessionsOf, type DbChatSession } from '#app/data/chat/db-chat-session.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { LiveChatController } from '../conversation/live-chat-controller.ts'
import { showLiveChatForSession } from '../show-live-chat.ts'

const most = 200

/** The user's conversations in this calendar. */
export class SessionListController extends BaseController<undefined, DbChatSession> {
  sessions: readonly DbChatSession[] = []
  found?: FollowedRows

  override onInit() {
    const query = chatSessionsOf(this.currentCalendar.uuid).limit(most)
    this.found = this.own(new FollowedRows(() => query.live((sessions) => (this.sessions = sessions))))
  }

  /** A conversation that is open below changes to this one. */
  choose(session: DbChatSession) {
    // The session goes back as the result that openSessions awaits, and the conversation below
    // resets itself to it.
    if (this.prevController instanceof LiveChatController) return this.popAndBack(session)
    const isBelowQuestions = this.routeEntry?.name === '/home/big-event/qa/session-list'
    // Keeps the conversation under the questions' route, whose name tells openSessions to go back
    // rather than open another list.
    const routeName = isBelowQuestions ? '/home/big-event/qa/session-list/live-chat' : '/home/live-chat'
    showLiveChatForSession(session, { prevController: this, routeName })
  }
}
