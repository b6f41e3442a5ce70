/*
 * Holds the growth tasks of today and the user's card for their page. Both come together in one
 * answer of the server, but the card also follows the logged-in user between loads, so that points
 * earned meanwhile show at once. Choosing a task hands it on as an event and leaves the page.
 */
import { eventBus } from '#app/base/events.ts'
import { EventOperationItem } from '#app/data/app-events/event-operation-item.ts'
import type { OperationItem } from '#app/data/community/operation-item.ts'
import { getLoginUser } from '#app/data/user/db-user.ts'
import { membershipCardDefault } from '#app/data/user/membership-card.ts'
import { isReadable } from '#app/data/record/storage-mode.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { loadOnceConnected } from '#app/kit/lists/load-once-connected.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ReqMyOperationsList, RespMyOperationsList } from './operations-messages.ts'

const cardOfUser = () => getLoginUser()?.getMembershipCard() ?? membershipCardDefault

export class OperationsController extends BaseController {
  operations: OperationItem[] = []
  /**
   * What the phone already knows is shown until the server has answered.
   */
  membershipCard = cardOfUser()
  /** All come at once. */
  readonly tasks = new MoreRows(() => this.loadOperations())

  override onInit() {
    // Picks up the card that hearRewards stores on the user, without loading the tasks again.
    this.addEver(cardOfUser, (card) => (this.membershipCard = card))
    loadOnceConnected(this, this.tasks)
    return this.tasks.load()
  }

  get isLoading() {
    return this.tasks.state === 'loading'
  }

  /** The page on which records are written goes on from here. */
  start(task: OperationItem) {
    // Here the method ends: no event is fired and the page stays open.
    if (!isReadable(this.currentCalendar.getStorageModel()))
      return snackbar('提示', '本地存储模式下，记录不会离开手机，无法完成任务')
    eventBus.fire(new EventOperationItem(task))
    this.popAndBack()
  }

  private async loadOperations() {
    const reply = await WebSocketController.businessInstance.sendAsync(new ReqMyOperationsList(), RespMyOperationsList)
    // The load fails, and the tasks and the card stay as they were.
    if (!reply) throw new Error('The server has not answered')
    const { operations, membershipCard } = reply
    Object.assign(this, { operations, membershipCard })
    // There is no further page to ask for.
    return false
  }
}
