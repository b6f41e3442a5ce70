import { shallowReactive } from 'vue'
import type { DbUser } from '#app/data/user/db-user.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { BaseController } from '../../controller.ts'
import { MoreRows } from '../more-rows.ts'
import { ScrollController } from '../scroll-controller.ts'
import { PostOp, type ListRow, type ReqList } from './req-list.ts'
import { RespListModel } from './resp-list-model.ts'

/** Who knows the authors of all rows. */
export interface SharedCache {
  addUser(users: readonly DbUser[]): void
}

/** A list that the server hands out page by page. */
export class ListItemController<Row extends ListRow> extends BaseController {
  readonly items = shallowReactive<Row[]>([])
  readonly scrollController = new ScrollController()
  readonly older = new MoreRows(() => this.loadPage())
  readonly request: ReqList<Row>
  private readonly sharedCache: SharedCache

  constructor(sharedCache: SharedCache, request: ReqList<Row>) {
    super()
    this.sharedCache = sharedCache
    this.request = request
  }

  override onInit() {
    this.own(this.request.postListEventStream.on(this.request.rowType!, (row) => this.items.unshift(row)))
    void this.older.load()
  }

  get isLoading() {
    return this.older.state === 'loading'
  }

  get hasMore() {
    return this.older.state !== 'ended'
  }

  async loadPullDownData() {
    if (this.items.length) await this.older.load()
  }

  private async loadPage() {
    const last = this.items.at(-1)
    if (last) Object.assign(this.request, { op: PostOp.pullDown, lastId: last.id })
    const reply = await WebSocketController.businessInstance.sendAsync(this.request, RespListModel)
    if (!reply) throw new Error('The server has not answered')
    const rows = reply.getData(this.request.rowType!)
    this.sharedCache.addUser(reply.users)
    this.items.push(...rows)
    return reply.hasMore && rows.length > 0
  }
}
