import { toInteger, toMap, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { RetryRequestType } from '#app/data/menstruation/assistant-road.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'
import { readableOf } from '#app/link/private-rows.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'

/** Publishes a record: the server keeps it unless it is private, and the assistant reads it. */
export class SayContextRequest {
  static readonly typeName = 'SayContextRequest'
  private readonly record: DbMenstruation

  constructor(record: DbMenstruation) {
    this.record = record
  }

  toJson(): JsonMap {
    return { DbMenstruation: readableOf(this.record) }
  }
}

/** Has a record read again; edits of it travel along. */
export class ReqRetryRequestGpt {
  static readonly typeName = 'ReqRetryRequestGpt'
  private readonly record: DbMenstruation
  private readonly action: RetryRequestType

  constructor(record: DbMenstruation, action: RetryRequestType) {
    this.record = record
    this.action = action
  }

  toJson(): JsonMap {
    const { remoteId, uuid, calendarId, localId } = this.record
    return {
      event_id: remoteId ?? 0,
      event_uuid: uuid,
      calendar_id: calendarId,
      local_id: localId,
      event: readableOf(this.record),
      action: this.action,
    }
  }
}

export class RequestCancelGptRequest {
  static readonly typeName = 'RequestCancelGptRequest'
  private readonly record: DbMenstruation

  constructor(record: DbMenstruation) {
    this.record = record
  }

  toJson(): JsonMap {
    return { uuid: this.record.uuid, id: this.record.remoteId ?? 0 }
  }
}

/** The assistant has read the record. */
export class SayContextResponseMessage {
  static readonly typeName = 'SayContextResponseMessage'
  uuid = 0
  /** The record as others had changed it before: what was sent is neither stored nor read. */
  news?: JsonMap
  message = GptAnalyzeResults.of({ context: '出错啦！！' })

  static fromJson(json: JsonMap) {
    const message = toMap(json.message)
    return Object.assign(new SayContextResponseMessage(), {
      uuid: toInteger(json.uuid) ?? 0,
      news: toMap(json.news),
      ...(message && { message: GptAnalyzeResults.fromJson(message) }),
    })
  }
}

/** Says which record the server could not take or read. */
export class SayContextError {
  static readonly typeName = 'SayContextError'
  uuid = 0

  static fromJson(json: JsonMap) {
    return Object.assign(new SayContextError(), { uuid: toInteger(json.uuid) ?? 0 })
  }
}

/** The uuid of the record that an answer is about. */
export function recordOf(answer: object): number | undefined {
  const detail = answer instanceof WebSocketErrorResponse ? answer.data : answer
  const isOfRecord = detail instanceof SayContextResponseMessage || detail instanceof SayContextError
  return isOfRecord ? detail.uuid : undefined
}

for (const request of [SayContextRequest, ReqRetryRequestGpt, RequestCancelGptRequest]) registerType(request)
for (const answer of [SayContextResponseMessage, SayContextError]) registerType(answer)
