import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { EventBus } from '#app/base/events.ts'
import { toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { registerType, type NamedType } from '#app/base/types.ts'

/** Which way a list goes on. */
export const PostOp = { pullUp: 'pull_up', pullDown: 'pull_down' } as const
export type PostOp = EnumOf<typeof PostOp>

/** What the next page begins behind. */
export interface ListRow {
  id: number
}

/** Asks the server for a page of one of its lists. */
export class ReqList<Row extends ListRow = ListRow> {
  static readonly typeName: string = 'ReqList'
  /** None only where the request is read, not sent. */
  readonly rowType?: NamedType<Row>
  service = ''
  channelId?: number
  /** The last row that is shown. */
  lastId?: number
  op?: PostOp
  /** Rows fired here appear at the top of the list. */
  readonly postListEventStream = new EventBus()

  constructor(rowType?: NamedType<Row>, values: Partial<Pick<ReqList, 'service' | 'channelId' | 'lastId' | 'op'>> = {}) {
    this.rowType = rowType
    Object.assign(this, values)
  }

  static fromJson(json: JsonMap) {
    return new ReqList(undefined, {
      service: toText(json.service) ?? '',
      channelId: toInteger(json.channel_id),
      lastId: toInteger(json.last_id),
      op: toEnum(json.op, PostOp) ?? PostOp.pullUp,
    })
  }

  toJson(): JsonMap {
    const { service, channelId, lastId, op } = this
    return {
      service,
      ...(channelId !== undefined && { channel_id: channelId }),
      ...(lastId !== undefined && { last_id: lastId }),
      ...(op && { op }),
    }
  }
}

registerType(ReqList)
