/*
 * Reads an NFC tag or takes a scanned code, looks for a record that already uses it, and closes
 * the page with the id when it is free. Each scan has its own AbortController in `reading`; its
 * signal tells a scan that is still running whether it has been replaced or ended. Both ways meet
 * in `accept`.
 */
import { debugLog } from '#app/base/log.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { getNfcId } from '#app/data/record/db-attributes.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { nfc, NoNfcReader } from '#app/platform/nfc.ts'

const isUsed = '标签已被使用，请使用其他标签'

/** Looks for a tag or a code that leads to no other record, and closes with its id. */
export class BindTagController extends BaseController {
  isNfcMode = true
  isNfcAvailable = false
  isScanning = false
  statusText = ''
  private reading = new AbortController()

  override onInit() {
    return this.toggleMode(true)
  }

  override onClose() {
    this.nfcFinish()
  }

  async toggleMode(isNfcMode: boolean) {
    this.isNfcMode = isNfcMode
    this.nfcFinish()
    if (isNfcMode) await this.checkNfcAvailability()
    // The mode may have changed or the page closed while the availability was being asked, so both
    // are looked at again.
    if (this.isNfcMode && !this.isClosed) await this.startNfcScan()
  }

  async checkNfcAvailability() {
    this.isNfcAvailable = await nfc.isAvailable()
    if (!this.isNfcAvailable) this.statusText = '你的设备不支持NFC功能'
  }

  /** Waits for one tag. */
  async startNfcScan() {
    if (!this.isNfcAvailable) return
    // Ends the scan before, so that at most one is waiting for a tag.
    this.nfcFinish()
    const { signal } = (this.reading = new AbortController())
    this.isScanning = true
    this.statusText = '请将NFC标签靠近手机背面...'
    try {
      const { id, hasData } = await nfc.readTag(signal)
      this.statusText = hasData ? '已读取标签数据' : `已检测到标签，ID: ${id}`
      if (!(await this.accept(id, signal))) this.statusText = isUsed
    } catch (error) {
      // After an abort the status belongs to whoever ended this scan, so neither the text nor the
      // state is touched, here or below.
      if (!signal.aborted) this.explain(error as Error)
    }
    if (!signal.aborted) this.nfcFinish()
  }

  async onCode(text: string) {
    if (!(await this.accept(text))) snackbar('提示', isUsed)
  }

  nfcFinish() {
    this.isScanning = false
    this.reading.abort()
  }

  /** The record that the tag leads to, in whatever calendar; nothing when it is free. */
  isTagAvailable(tagId: string): Promise<DbMenstruation | undefined> {
    return dbMenstruations.where({ isDelete: false }, ({ words }) => words.has(getNfcId(tagId))).first()
  }

  private async accept(tagId: string, signal?: AbortSignal) {
    // During a scan this ends in `explain`, which shows the message.
    if (!tagId) throw new Error('标签没有编号')
    const known = await this.isTagAvailable(tagId)
    // The record that the page was opened for may keep its own tag. It is compared by identity,
    // not by uuid.
    const isFree = !known || known === this.arguments.argv
    // If the scan was ended during the lookup, the page stays open although the tag is free.
    if (isFree && !signal?.aborted) this.popAndBack(tagId)
    return isFree
  }

  private explain(error: Error) {
    debugLog('No tag was read', { error, tag: 'nfc' })
    // Only a missing reader turns NFC off; after another error a new scan can be started.
    this.isNfcAvailable = !(error instanceof NoNfcReader)
    this.statusText = this.isNfcAvailable ? `扫描出错: ${error.message}` : '你的设备不支持NFC功能'
  }
}
