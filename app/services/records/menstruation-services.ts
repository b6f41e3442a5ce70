import { getApp } from '#app/data/apps/db-apps.ts'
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

/** The types of spoken records that the timeline leaves out. */
const getVoiceSayApps = () => getApp(90)?.getSubApps() ?? []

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
