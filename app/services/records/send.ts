import { eventBus } from '#app/base/events.ts'
import { AddBigEventRecordLog } from '#app/data/app-events/record-events.ts'
import { getUserId } from '#app/base/login.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { RetryRequestType } from '#app/data/menstruation/assistant-road.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { isReadable } from '#app/data/record/storage-mode.ts'
import { notices } from '#app/link/notices.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ReqRetryRequestGpt } from './requests.ts'
import { Trip } from './trip.ts'

const socket = () => WebSocketController.businessInstance
const noLink = '网络异常，请稍后再试'

/** What sends files comes with the first record, if it can be loaded now. */
const sendFiles = (record: DbMenstruation) =>
  import('./attachments.ts').then(({ uploadAttachments }) => uploadAttachments(record), () => 'later' as const)

const hear = (record: DbMenstruation) =>
  import('./hear-private.ts').then(({ hearPrivate }) => hearPrivate(record), () => noLink)

const isUnheard = (record: DbMenstruation) => record.isPrivate && record.isVoiceRecord() && record.isAudioRecord() && !record.say

/** Sends the record's files, then the record, unless it has become private meanwhile; ends when the request is on its way. */
export async function carry(record: DbMenstruation, request: object) {
  const trip = new Trip(record)
  const files = await sendFiles(record)
  if (trip.isOver) return
  if (files === 'refused') await trip.refuse('文件上传失败')
  else if (files === 'later') await trip.rest()
  else if (record.isDelete || obstacleOf(record) || !isReadable(record.storageMode)) await trip.turnBack()
  else if (isUnheard(record)) await hearAndSend(trip, record, request)
  else trip.send(request)
}

async function hearAndSend(trip: Trip, record: DbMenstruation, request: object) {
  const problem = await hear(record)
  if (trip.isOver) return
  if (problem) await trip.refuse(problem)
  else trip.send(request)
}

/** The server takes a new record in a calendar that it knows, and from its author alone, who may have logged out. */
function obstacleOf({ remoteId, userId, calendarUuid }: DbMenstruation) {
  const calendar = getCalendar(calendarUuid)
  if (calendar && !calendar.remoteId) return '日历同步后，这条记录会自动同步'
  if (!remoteId && userId && userId !== getUserId()) return '作者登录后，这条记录会自动同步'
  return undefined
}

/** Has the assistant read a record again. */
export async function retryRequestSync(
  record: DbMenstruation,
  { action = RetryRequestType.none }: { action?: RetryRequestType } = {},
) {
  if (!isReadable(record.storageMode)) return
  const obstacle = socket().isConnected ? obstacleOf(record) : noLink
  if (obstacle) {
    if (record.isCarried) await record.setIsRequesting(false)
    socket().requestReconnect()
    return notices().snackbar('错误', obstacle)
  }
  eventBus.fire(new AddBigEventRecordLog(record))
  record.setUpdateAction(action)
  await ask(record)
}

/** The same without a word to the user. */
export async function ask(record: DbMenstruation) {
  const action = record.getUpdateAction()
  await record.setIsRequesting(true, { silent: true })
  await carry(record, new ReqRetryRequestGpt(record, action))
}
