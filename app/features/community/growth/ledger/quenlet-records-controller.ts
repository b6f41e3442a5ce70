import { BaseController } from '#app/kit/controller.ts'
import { ListItemController } from '#app/kit/lists/paged/list-item-controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { PostListSharedCache } from '../../cache/post-list-shared-cache.ts'
import { LedgerTab, ReqQuenletRecordsList, RespQuenletRecordsList, type DbQuenletRecords } from './quenlet-records-messages.ts'

/** An empty page is the last one. */
class LedgerListController extends ListItemController<DbQuenletRecords> {
  constructor(request: ReqQuenletRecordsList) {
    super(PostListSharedCache.instance, request)
  }

  protected override async fetchPage() {
    const reply = await WebSocketController.businessInstance.sendAsync(this.request, RespQuenletRecordsList)
    return reply && { rows: reply.records, users: [], hasMore: reply.records.length > 0 }
  }
}

export class QuenletRecordsController extends BaseController {
  currentTab: LedgerTab = LedgerTab.all
  list!: LedgerListController

  override onInit() {
    this.onTabChange(LedgerTab.all)
  }

  /** Each choice begins a list of its own: what was still on its way to the last one stays there. */
  onTabChange(tab: LedgerTab) {
    this.currentTab = tab
    const last = this.findControllerOrNull(LedgerListController)
    if (last) this.disposeViewController(last)
    this.list = this.addAutoDisposeController(new LedgerListController(new ReqQuenletRecordsList(tab, this.calendar)))
  }
}
