import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import { now, type WallTime } from '#app/base/time.ts'
import { getApp } from '#app/data/apps/db-apps.ts'
import { getCalendar, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { followEntry } from '#app/data/file/calendar-files.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { VoiceContextAttribute } from '#app/data/menstruation/voice-context-attribute.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { isReadable, modeOfEdited, staysHere, StorageMode } from '#app/data/record/storage-mode.ts'
import { travelMarks } from '#app/data/record/sync-db-interface.ts'
import { notices } from '#app/link/notices.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { carry } from './send.ts'
import type { SaveOptions } from '#app/store/row.ts'
import { locate } from './locator-service.ts'
import { notesOf } from './notes-of.ts'
import { SayContextRequest } from './requests.ts'
import { newMenstruation, save } from './save-record.ts'

/** The type of every record that is published. */
const publishedType = 85

interface Publication extends Pick<SaveOptions, 'drafts' | 'besides'> {
  /** When it took place; now, unless `timeToWriteOn` a page of the timeline says another time. */
  date?: WallTime
  /** A record that was made before. */
  dbItem?: DbMenstruation
  /** The growth task that the record answers. */
  operation?: { id: number; tags: readonly string[] }
  recordContext?: VoiceRecordContext
  /** Of what it belongs to, if that is more private than the calendar. */
  storageMode?: StorageMode
  /** How the text is to look. */
  look?: VoiceContextAttribute
}

const emptyText = '你发布的内容不能为空'

/** Ends as soon as the record is on this phone; it goes on to the server by itself. */
export async function webSocketSendRecordContext(calendar: DbAppsCalendar, publication: Publication = {}) {
  const record = publication.dbItem ?? newPublished(calendar, publication.storageMode)
  const { drafts, besides = [] } = publication
  describe(record, publication)
  if (record.voiceRecordContext.isEmpty()) throw shown(new Error(emptyText))
  const mode = modeOfEdited(record, calendar.getStorageModel())
  const isOnline = WebSocketController.businessInstance.isConnected
  const isCarried = isOnline && isReadable(mode) && record.isAnalysed()
  if (isCarried) await record.setIsRequesting(true, { isSave: false })
  const files = await followEntry(record.voiceRecordContext.getAttachments(), mode)
  await save(typeOfPublished(), calendar, record, { drafts, besides: [...new Set([...besides, ...files])] }).catch((error) => {
    debugLog('A record was not saved', { error, tag: 'records' })
    throw shown(new Error(reasonOf(error, '数据保存失败')))
  })
  if (isCarried) send(record)
  else if (!isOnline && !staysHere(mode))
    notices().snackbar('提示', '无法连接到服务器，系统将在网络恢复后自动同步数据')
  return record
}

export const webSocketSendSayContext = (text: string, calendar: DbAppsCalendar) =>
  webSocketSendRecordContext(calendar, { recordContext: VoiceRecordContext.of({ say: text.trim() }) })

/** Adds a follow-up note to a record. */
export async function websocketSendCommentContext(text: string, parent: DbMenstruation, { drafts }: Pick<Publication, 'drafts'> = {}) {
  const calendar = getCalendar(parent.calendarUuid)
  if (!calendar) throw shown(new Error('日历不存在'))
  if (!text.trim()) throw new Error(emptyText)
  const note = newPublished(calendar, parent.storageMode)
  // Today's page shows a note only with its record: beside a deleted one it would be gone until tomorrow.
  if (!parent.isDelete) note.setParentUuid(parent.setUuid())
  note.addKeywords(parent.keywords)
  note.addThemesUuids(parent.getAllThemesUuid())
  const recordContext = VoiceRecordContext.of({ say: text.trim(), textIsNeedAiAnalysis: false })
  await webSocketSendRecordContext(calendar, { dbItem: note, recordContext, drafts })
  if (parent.isDelete) return note
  // The note is there: a failure now must not make the user write it again.
  await updateRecordCommentCount(parent).catch((error) =>
    debugLog('The number of notes was not stored', { error, tag: 'records' }),
  )
  return note
}

/** A new note also makes the assistant read the record again. Nobody has written the number: it undoes no edit. */
export async function updateRecordCommentCount(parent: DbMenstruation) {
  parent.setCommentCount(await notesOf(parent).count())
  const options: SaveOptions = { yields: true, only: ['attribute', 'storageMode', ...travelMarks] }
  // The server keeps no private record, so it can't know that it has answered the same words before.
  const isAnswered = parent.isPrivate && !parent.isGptResultEmpty()
  await (isAnswered ? parent.save(options) : parent.editorSave(options))
}

function typeOfPublished() {
  const app = getApp(publishedType)
  if (!app) throw shown(new Error('记录类型不存在'))
  return app
}

const newPublished = (calendar: DbAppsCalendar, storageMode: StorageMode = StorageMode.cloud) =>
  Object.assign(newMenstruation(typeOfPublished(), calendar), { storageMode })

function describe(record: DbMenstruation, { date, operation, recordContext, look }: Publication) {
  if (recordContext) record.setContext(recordContext, { key: record.formKey, isUpdateContext: false })
  if (look) record.setAttrObj(look)
  const context = record.voiceRecordContext
  record.date = date ?? now()
  record.recordType = context.getRecordType()
  record.setIsNeedAIAnalysis(context.isNeedAIAnalysis())
  if (operation) record.addKeywords(operation.tags)
  if (operation) record.setAttr(DbMenstruationAttributes.todayTaskId, operation.id)
  locate(record)
}

function send(record: DbMenstruation) {
  carry(record, new SayContextRequest(record)).catch((error) =>
    debugLog('A record was not sent', { error, tag: 'records' }),
  )
}

function shown(error: Error) {
  notices().snackbar('错误', error.message)
  return error
}
