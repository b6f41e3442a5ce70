import { isJsonMap, toList, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { detailOf } from './web-socket-error-response.ts'

/** Rows that changed on the server, by table. */
export class UpdateTableResponse {
  static readonly typeName = 'UpdateTableResponse'
  data: Record<string, JsonMap[]> = {}

  static fromJson({ data }: JsonMap) {
    const tables = Object.entries(isJsonMap(data) ? data : {}).map(([table, rows]) => [table, rowsOf(rows)] as const)
    return Object.assign(new UpdateTableResponse(), { data: Object.fromEntries(tables) })
  }

  toJson(): JsonMap {
    return { data: this.data }
  }
}
registerType(UpdateTableResponse)

function rowsOf(rows: unknown) {
  if (rows !== null && !Array.isArray(rows)) throw new TypeError('A table comes as a list of rows')
  return toList(rows).filter(isJsonMap)
}

/** A message that counts once the rows that came with it are stored. */
export interface SyncNotification {
  type: string
  /** Nothing when the app doesn't know the class. */
  payload?: object
}

/** Changes of the server, and the messages that go with them. */
export class SyncContextResponse {
  static readonly typeName = 'SyncContextResponse'
  data: JsonMap = {}
  notification: SyncNotification[] = []

  static fromJson({ data, notification }: JsonMap) {
    const notifications = toList(notification).filter(isJsonMap).map(readNotification)
    return Object.assign(new SyncContextResponse(), { data: toMap(data) ?? {}, notification: notifications })
  }
}
registerType(SyncContextResponse)

function readNotification(json: JsonMap): SyncNotification {
  const type = toText(json.type) ?? ''
  const payload = detailOf(type, json.data)
  return { type, payload: payload === json.data ? undefined : (payload as object) }
}
