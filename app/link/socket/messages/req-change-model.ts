import { writeJson, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

/** Every change says which record it is about. */
const identityKeys = [
  'id',
  'uuid',
  'created_at',
  'updated_at',
  'is_sync',
  'is_delete',
  'is_error',
  'error',
  'local_id',
  'calendar_id',
  'is_permanent_sync',
]

export interface RecordChange {
  attribute?: JsonMap
  /** Wire names; without them the whole record is sent. */
  jsonFieldNames?: readonly string[]
}

/** Changes one record on the server at once, without the sync of tables. */
export class ReqChangeModel {
  static readonly typeName = 'ReqChangeModel'
  schema = ''
  /** The JSON text of the record, or of what changed in it. */
  data = ''
  attribute: JsonMap | null = null
  changeFieldNames: readonly string[] | null = null

  static createForSyncDb(record: SyncDbInterface, { attribute, jsonFieldNames }: RecordChange = {}) {
    const names = jsonFieldNames && [...jsonFieldNames, ...identityKeys]
    return Object.assign(new ReqChangeModel(), {
      schema: record.getSchema().name,
      data: writeJson(names ? pick(record.toJson(), names) : record.toJson()),
      attribute: attribute ?? null,
      changeFieldNames: names ?? null,
    })
  }

  toJson(): JsonMap {
    const { schema, data, attribute, changeFieldNames } = this
    return { schema, data, attribute, change_field_names: changeFieldNames }
  }
}
registerType(ReqChangeModel)

const pick = (json: JsonMap, names: readonly string[]) =>
  Object.fromEntries(names.filter((name) => name in json).map((name) => [name, json[name]]))
