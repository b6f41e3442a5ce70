/*
 * Answers the requests that phones send over their socket. A request names its kind, which picks a
 * handler from the table; the handler gets the connection, the data, and the token and calendar of
 * the request. What it returns goes back under the same token, so that the phone can match it.
 * Refusals and faults alike end in one catch, which turns them into an error message. Handlers may
 * also push messages of their own before their answer, as the one for unread messages does.
 */
import type { RequestBody } from '#protocol/frames.ts'
import { changeFromGuide, changeOwnRecord, type GuideProfile, type RecordChange } from '../accounts/profile.ts'
import { type ChatMessage, converse } from '../assistant/converse.ts'
import { answerRecord } from '../assistant/answer-record.ts'
import { suggestQuestions } from '../assistant/recollection.ts'
import { rework } from '../assistant/rework.ts'
import { isMember } from '../calendars/members.ts'
import { offeredFonts } from '../catalogue/fonts.ts'
import { growthHandlers } from '../community/growth/handlers.ts'
import { communityHandlers } from '../community/handlers.ts'
import { calendarOfYear } from '../holidays/holidays.ts'
import { sendNewMessages } from '../messages/inbox.ts'
import { explain, Refusal, refuseUnless } from '../refusal.ts'
import type { Version } from '../sync/versions.ts'
import type { Connection } from './connection.ts'
import { type Handler, saving } from './handler.ts'

/**
 * The keys are the request names as phones send them. An entry here wins over one of the same name
 * from the two spread tables, as it comes later. An entry without a response name stays silent
 * when it succeeds, but its failure still reaches the phone.
 */
const handlers: Record<string, Handler> = {
  ...communityHandlers,
  ...growthHandlers,
  RequestCheckDataUpgrade: {
    response: 'ResponseDataUpgrade',
    // Without a version no phone begins to sync; at a new one it asks what these data lack.
    answer: ({ server }) => ({ url: '', new_version: server.startedAt }),
  },
  ReqCalendar: {
    response: 'CalendarResponse',
    answer: (_, { year }: { year: number }) => calendarOfYear(Number(year)),
  },
  SayContextRequest: {
    response: 'SayContextResponseMessage',
    answer: (connection, { DbMenstruation }: { DbMenstruation: Version }, { calendarId }) =>
      answerRecord(connection, DbMenstruation, calendarId),
  },
  ReqRetryRequestGpt: {
    response: 'SayContextResponseMessage',
    // Only 'updateAndRetry' makes isAnew false; any other action, or none, makes it true.
    answer: (connection, { event, action }: { event: Version; action: string }, { calendarId }) =>
      answerRecord(connection, event, calendarId, { isAnew: action !== 'updateAndRetry' }),
  },
  RequestCancelGptRequest: {
    answer: ({ server, device }, { uuid }: { uuid: number }) => server.analyses.cancel(server, device.id, uuid),
  },
  ReqChangeModel: {
    // The change runs inside saving(), so a failure halfway keeps nothing of it.
    answer: (connection, change: RecordChange) =>
      saving(connection, () => changeOwnRecord(connection, change)),
  },
  ReqGuidChangeUserProfile: {
    answer: (connection, profile: GuideProfile) =>
      saving(connection, () => changeFromGuide(connection, profile)),
  },
  ReqUnreadMessage: {
    response: 'RespUnreadMessageList',
    answer: sendNewMessages,
  },
  ChatMessage: {
    answer: (connection, message: ChatMessage, { calendarId }) => converse(connection, message, calendarId),
  },
  QaTipsRequest: {
    response: 'QaTipsResponse',
    answer: (connection, _, { calendarId }) => suggestQuestions(connection, calendarId),
  },
  FontsRequest: {
    response: 'FontsResponse',
    answer: ({ origin }) => offeredFonts(origin),
  },
  RequestDiaryCompletions: {
    answer: (connection, wish: Parameters<typeof rework>[1], asked) => rework(connection, wish, asked),
  },
}

/** Phones send numbers and texts; anything else is no fault of the server, and no line in its log. */
const hasPlainIds = (data: object) =>
  Object.entries(data).every(([name, value]) => !name.endsWith('_id') || value === null || typeof value !== 'object')

/**
 * Checks come before the handler runs, so a refused request has changed nothing. The promise
 * settles only after the handler has finished.
 */
export async function answerRequest(connection: Connection, token: number, sent: RequestBody) {
  const { server, userId } = connection
  const { request, calendarId } = sent
  // Missing or null data become an empty object, so the check of the ids and the handlers'
  // destructuring don't fail on them.
  const data = Object(sent.data)
  try {
    // A post_id of 5, '5' or null passes; an object or a list in its place is refused.
    refuseUnless(hasPlainIds(data), '无法识别的请求')
    // A calendarId of 0 means that the request concerns no calendar, so there is no membership to
    // check.
    refuseUnless(!calendarId || isMember(server, calendarId, userId), '你不是这个日历的成员')
    const handler = handlers[request]
    refuseUnless(handler, '此功能暂未开放')
    // The await matters: without it, the rejection of an asynchronous handler would escape the
    // catch below.
    const answer = await handler.answer(connection, data as never, { token, calendarId })
    // A handler can also return nothing to stay silent, even if its entry names a response.
    if (!answer || !handler.response) return
    const response = typeof handler.response === 'string' ? handler.response : handler.response(data as never)
    connection.send({ response, token, data: answer })
  } catch (error) {
    connection.send({ response: 'WebSocketErrorResponse', token, data: describe(connection, sent, error) })
  }
}

/** A record's failure names the record, so that its card can show it. */
function describe({ server }: Connection, { request, data }: RequestBody, error: unknown) {
  const text = explain(error, request, server.world)
  const { DbMenstruation, event } = Object(data) as Record<string, Version | undefined>
  const record = DbMenstruation ?? event
  // Without a record the phone learns from is_fault whether the server failed (true) or the
  // request was refused (false).
  if (!record) return { error: text, request, type: '', data: null, is_fault: !(error instanceof Refusal) }
  return {
    error: text,
    request,
    type: 'SayContextError',
    data: { local_id: record.local_id ?? 0, uuid: record.uuid },
  }
}
