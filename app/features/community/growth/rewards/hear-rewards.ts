/*
 * Ties two messages of the server to the life of a page: rewards go to the queue of dialogs, and a
 * changed card goes to the logged-in user. Everything is handed to the page to own, so it ends
 * with it.
 */
import { getLoginUser } from '#app/data/user/db-user.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { forgetRewards, showOperationsDoneRewardView } from './operations-done-queue.ts'
import { ResponseUserCard, RespShowRewardWindow } from './reward-messages.ts'

/** While this page is there the user sees what he has earned. */
export function hearRewards(page: BaseController) {
  const socket = WebSocketController.businessInstance
  page.own(socket.addListener(RespShowRewardWindow, showOperationsDoneRewardView))
  page.own(forgetRewards)
  page.own(socket.addListener(ResponseUserCard, takeCard))
}

async function takeCard({ membershipCard, user }: ResponseUserCard) {
  // Without a card the user in the message is ignored as well.
  if (!membershipCard) return
  await getLoginUser()?.updateMembershipCardUpdateTime(membershipCard)
  if (user) await UserSession.instance.updateUserInfo(user)
}
