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

/**
 * How features make, store, send and find records: they call these through here alone. The timeline takes
 * `getVoiceSayApps` from its own file, or the first page would wait for all the others.
 */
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
