import { getUserId } from '#app/base/login.ts'
import { dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { countPrivateEntries, holdEntries } from '#app/data/record/private-entries.ts'
import { staysHere, StorageMode } from '#app/data/record/storage-mode.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { saveChange, tryToStore } from '#app/kit/save-change.ts'
import { compute } from '#app/link/compute/compute.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { sendToUploadIsolateMessage, UploadIsolateMessage } from '#app/link/sync/upload-isolate-message.ts'
import { files, folders } from '#app/platform/files.ts'
import { SyncData } from '#app/services/records/move-all-to-cloud.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { databaseSize } from '#app/store/save-procedures.ts'
import { knowMode } from './known-modes.ts'

/** How a calendar's entries are kept, and what everything takes up on this phone. */
export class StorageController extends BaseController {
  /** In bytes. */
  databaseSize = 0
  cacheSize = 0
  /** Entries that are on this phone alone and could go to the cloud. */
  privateCount = 0
  /** Records that the server has refused. */
  failedCount = 0
  private isClearing = false
  private isMoving = false

  override onInit() {
    const { uuid: calendarUuid } = this.currentCalendar
    const failed = dbMenstruations.where({ calendarUuid, isDelete: false, isError: true })
    this.own(liveQuery([dbMenstruations, dbCalendarEvents], () => countPrivateEntries(calendarUuid), (count) => (this.privateCount = count)))
    this.own(liveQuery([dbMenstruations], () => failed.count(), (count) => (this.failedCount = count)))
    void this.measure()
  }

  get mode() {
    return this.currentCalendar.getStorageModel()
  }

  get isCloud() {
    return this.mode === StorageMode.cloud
  }

  /** So many earlier entries are offered to be moved. */
  get offered() {
    return this.isCloud && !this.isMoving ? this.privateCount : 0
  }

  /** For new entries, and for all who share the calendar. What still waits here for the network doesn't leave a private one. */
  async choose(mode: StorageMode) {
    const { currentCalendar: calendar } = this
    const owner = { calendarUuid: calendar.uuid, userId: getUserId() }
    if (staysHere(mode) && !(await tryToStore(() => holdEntries({ ...owner, storageMode: mode })))) return false
    return saveChange(calendar, () => {
      calendar.setStorageModel(mode)
      void knowMode(calendar)
    })
  }

  syncNow() {
    if (!this.isCloud) return snackbar('错误', '只有云同步模式下才能同步数据')
    const socket = WebSocketController.businessInstance
    if (socket.isConnected) {
      syncAll()
      return snackbar('操作提示', '正在同步数据，已经开始同步数据...')
    }
    socket.requestReconnect()
    snackbar('提示', '无法连接到服务器，系统将在网络恢复后自动同步数据')
  }

  /** What could not be moved is offered again. */
  async moveToCloud() {
    if (this.isMoving) return
    const { uuid } = this.currentCalendar
    this.isMoving = true
    await atWork(() => tryToStore(() => compute(new SyncData(uuid)), '部分数据没有同步，请重试'))
    syncAll()
    this.privateCount = await countPrivateEntries(uuid)
    this.isMoving = false
  }

  /** Small copies of pictures are made anew when they are needed. */
  async clearCache() {
    if (this.isClearing) return
    this.isClearing = true
    try {
      await files.empty(folders.cacheThumbnail)
      snackbar('清除成功', '应用缓存已清除完毕')
    } catch (error) {
      snackbar('清除失败', `清除缓存时出现错误: ${(error as Error).message}`)
    } finally {
      this.isClearing = false
      await this.measure()
    }
  }

  private async measure() {
    this.cacheSize = files.sizeIn(folders.photo, folders.video, folders.cacheThumbnail)
    this.databaseSize = await databaseSize()
  }
}

const syncAll = () => sendToUploadIsolateMessage(new UploadIsolateMessage('syncAllTables', true))
