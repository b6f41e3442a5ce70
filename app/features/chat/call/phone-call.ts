/*
 * Shows an incoming call as a dialog and, once it is taken, moves on to the conversation. A flag
 * shared by all callers spans the whole time from the profile lookup to the answer.
 */
import type { DbChatSession } from '#app/data/chat/db-chat-session.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import { pauseSound } from '#app/platform/player.ts'
import { getBotProfile } from '#app/services/chat/chat-service.ts'
import { talkOf } from '../conversation/live-chat-arguments.ts'
import { showLiveChat } from '../show-live-chat.ts'
import PhoneCallView from './PhoneCallView.vue'

let isCalling = false

/** The assistant calls, over whatever the user is doing; who is being called already isn't called again. */
export async function showPhoneCallForSession(session: DbChatSession, prevController: BaseController) {
  if (isCalling) return
  // Set before the first await, so a second request is turned away even while the profile is still
  // loading.
  isCalling = true
  try {
    const botProfile = await getBotProfile(session.promptId)
    if (botProfile) pauseSound()
    const isTaken = botProfile && (await showOverlayDialog(PhoneCallView))
    // The session's title replaces its prompt as the opening line, and passing the profile along
    // spares the conversation another lookup.
    if (isTaken) showLiveChat({ ...talkOf(session, session.title), botProfile }, { prevController })
  } finally {
    // Also reached when the lookup or the dialog fails; otherwise no later call would get through.
    isCalling = false
  }
}
