/*
 * Keeps the rows of one server list: older pages are added at the bottom, a fresh first page is
 * merged in on refresh, and fired rows go on top. `older` holds the loading state and runs
 * `loadPage`. Both that and `refresh` go through `ask`, which sets the position on the one shared
 * request, sends it and hands the authors to the cache before the page's rows enter the list.
 */
import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'
import type { DbUser } from '#app/data/user/db-user.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { BaseController } from '../../controller.ts'
import { loadOnceConnected } from '../load-once-connected.ts'
import { MoreRows } from '../more-rows.ts'
import { ScrollController } from '../scroll-controller.ts'
import { PostOp, type ListRow, type ReqList } from './req-list.ts'
import { RespListModel } from './resp-list-model.ts'

/** Who knows the authors of all rows. */
export interface SharedCache {
  addUser(users: readonly DbUser[]): void
}

interface ListPage<Row> {
  rows: Row[]
  /** Their authors. */
  users: DbUser[]
  hasMore: boolean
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
    loadOnceConnected(this, this.older)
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

  /** Brings what is new to the top; all that was there already stays as it is, and so does the list when nothing comes. */
  async refresh() {
    // An empty list loads through `older` so that its state follows. Once that has ended, its
    // `load` does nothing, so the page is asked for directly.
    if (!this.items.length && this.older.state !== 'ended') return this.older.load()
    try {
      this.begin(await this.ask())
    } catch (error) {
      debugLog('A list could not be asked for again', { error, tag: 'lists' })
    }
  }

  /**
   * Rows behind the page's last one are kept: [9, 8, 7] and a page [10, 9, 8] give [10, 9, 8, 7].
   * If that last row isn't in the list, the page replaces everything, and `hasMore` decides the
   * state anew.
   */
  private begin({ rows, hasMore }: ListPage<Row>) {
    const known = this.items.findIndex(({ id }) => id === rows.at(-1)?.id)
    const rest = known < 0 ? [] : this.items.slice(known + 1)
    this.items.splice(0, Infinity, ...rows, ...rest)
    if (known < 0) this.older.state = hasMore ? 'waiting' : 'ended'
  }

  /** The answer to the request as it stands. */
  protected async fetchPage(): Promise<ListPage<Row> | undefined> {
    const reply = await WebSocketController.businessInstance.sendAsync(this.request, RespListModel)
    return reply && { rows: reply.getData(this.request.rowType!), users: reply.users, hasMore: reply.hasMore }
  }

  private async loadPage() {
    const last = this.items.at(-1)
    const { rows, hasMore } = await this.ask(last)
    // Meanwhile the list may have begun anew.
    if (this.items.at(-1) !== last) return true
    this.items.push(...rows)
    // A page without rows ends the list whatever `hasMore` says, as the next request would ask
    // behind the same row again.
    return hasMore && rows.length > 0
  }

  private async ask(last?: Row) {
    // Undefined is written too, so that a request from the top carries no position left by an
    // older page.
    Object.assign(this.request, last ? { op: PostOp.pullDown, lastId: last.id } : { op: undefined, lastId: undefined })
    const page = await this.fetchPage()
    if (!page) throw new Error('The server has not answered')
    this.sharedCache.addUser(page.users)
    return page
  }
}
