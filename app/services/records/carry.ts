import { eventBus } from '#app/base/events.ts'
import { RetryRequestType, setAssistantRoad } from '#app/data/menstruation/assistant-road.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { AddBigEventRecordLog } from '#app/data/menstruation/record-events.ts'
import { setRetrySkipped } from '#app/data/record/event-skip-sync-items.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { notices } from '#app/link/notices.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { saveAll } from '#app/store/row.ts'
import { uploadAttachments } from './attachments.ts'
import { ReqRetryRequestGpt, RequestCancelGptRequest } from './requests.ts'
import { Trip } from './trip.ts'

/** So many records that waited for the network travel at a time. */
const lanes = 3

const socket = () => WebSocketController.businessInstance

/** Sends the record's files, then the record; ends when the request is on its way. */
export async function carry(record: DbMenstruation, request: object) {
  const trip = new Trip(record)
  if (!(await uploadAttachments(record))) return trip.refuse('文件上传失败')
  if (!trip.isOver) trip.send(request)
}

/** Has the assistant read a record again. */
export async function retryRequestSync(record: DbMenstruation, { action }: { action?: RetryRequestType } = {}) {
  if (record.storageMode === StorageMode.local) return
  if (!socket().isConnected) {
    if (record.isCarried) await record.setIsRequesting(false)
    socket().requestReconnect()
    return notices().snackbar('错误', '网络异常，请稍后再试')
  }
  eventBus.fire(new AddBigEventRecordLog(record))
  await ask(record, action)
}

async function ask(record: DbMenstruation, action: RetryRequestType = RetryRequestType.none) {
  const waiting = record.getUpdateAction()
  await record.setIsRequesting(true, { silent: true })
  await carry(record, new ReqRetryRequestGpt(record, action === RetryRequestType.none ? waiting : action))
}

/** Sends records that the uploader left to the socket, a few at a time. */
async function sendSkipped(localIds: number[]) {
  const records = (await dbMenstruations.getMany(localIds)).filter((record) => record !== undefined)
  async function drive() {
    for (let record = records.shift(); record; record = records.shift())
      if (socket().isConnected && !Trip.isUnderway(record)) await ask(record)
  }
  await Promise.all(Array.from({ length: lanes }, drive))
}

/** What the socket carried when the app ended goes to the uploader. */
async function releaseStranded() {
  const held = await dbMenstruations.where({ isSync: false, isPermanentSync: true }).find()
  const stranded = held.filter(({ isCarried, isError }) => !isCarried && !isError)
  for (const record of stranded) record.isPermanentSync = false
  await saveAll(stranded, { isSync: false, silent: true })
}

/** From now on records travel over the socket. The database must be open, and the sync not yet started. */
export async function openRecordServices() {
  setAssistantRoad({
    isOpen: () => socket().isConnected,
    retry: (record, action) => retryRequestSync(record, { action }),
    cancel(record) {
      Trip.cancel(record)
      socket().send(new RequestCancelGptRequest(record), { calendarId: record.calendarId })
    },
  })
  setRetrySkipped(sendSkipped)
  await releaseStranded()
}
