/*
 * Pairs the record sent for reading with the analysis that comes back, each converted to and from
 * its wire form. The answer carries two ids besides the analysis, and both must be present for it
 * to be accepted.
 */
import { toInteger, toModel, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'

/** Sends a record and asks the assistant to read it. */
export class SayContextRequest {
  static readonly typeName = 'SayContextRequest'
  readonly record?: DbMenstruation

  constructor(record?: DbMenstruation) {
    this.record = record
  }

  static fromJson(json: JsonMap) {
    return new SayContextRequest(toModel(json.DbMenstruation, (record) => DbMenstruation.fromJson(record)))
  }

  toJson(): JsonMap {
    return { DbMenstruation: this.record?.toJson() ?? null }
  }
}

/** What the assistant has made of a record. */
export class SayContextResponseMessage {
  static readonly typeName = 'SayContextResponseMessage'
  localId = 0
  /** Pages find the record by it. */
  uuid = 0
  /**
   * Stands until an answer brings its own message; the text tells the user that something went
   * wrong.
   */
  message = GptAnalyzeResults.of({ context: '出错啦！！' })

  static fromJson({ local_id, uuid, message }: JsonMap) {
    return Object.assign(new SayContextResponseMessage(), {
      localId: idOf(local_id),
      uuid: idOf(uuid),
      ...(message ? { message: toModel(message, GptAnalyzeResults.fromJson) } : {}),
    })
  }

  toJson(): JsonMap {
    return { local_id: this.localId, message: this.message.toJson(), uuid: this.uuid }
  }
}

/**
 * Only undefined is refused, so an id of 0 passes. The throw ends fromJson, and readMessage turns
 * it into a WebSocketErrorResponse.
 */
function idOf(value: unknown) {
  const id = toInteger(value)
  if (id === undefined) throw new TypeError('An answer must name its record')
  return id
}

for (const type of [SayContextRequest, SayContextResponseMessage]) registerType(type)
