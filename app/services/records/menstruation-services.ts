import { retryRequestSync } from './send.ts'
import {
  updateRecordCommentCount,
  webSocketSendRecordContext,
  websocketSendCommentContext,
  webSocketSendSayContext,
} from './publish.ts'
import { buildEventQuery, buildNotesMenstruationsQuery, buildQuery, buildRelatedQuery, buildTaggedQuery } from './queries.ts'
import { getSimpleMenstruation } from './sample-record.ts'
import { newMenstruation, save } from './save-record.ts'
import { getVoiceSayApps } from './voice-say-apps.ts'

/** All that features do with records beyond what a record does itself. */
export const MenstruationServices = {
  newMenstruation,
  save,
  webSocketSendRecordContext,
  webSocketSendSayContext,
  websocketSendCommentContext,
  updateRecordCommentCount,
  retryRequestSync,
  getVoiceSayApps,
  getSimpleMenstruation,
  buildQuery,
  buildEventQuery,
  buildNotesMenstruationsQuery,
  buildTaggedQuery,
  buildRelatedQuery,
}
