/*
 * Reads an NFC tag or takes a scanned text, and closes the sheet with the id unless another record
 * has it. Both ways end in the same check, which closes or answers with a reason; for a tag the
 * reason becomes the status text of the next scan, for a code a snackbar. The abort controller of
 * the current reading is shared state, and a new scan aborts the former one first.
 */
import { debugLog } from '#app/base/log.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { nfc, NoNfcReader } from '#app/platform/nfc.ts'
import { findTaggedRecord } from '#app/services/records/tagged-record.ts'

const noReader = '你的设备不支持NFC功能'

/** Looks for a tag or a code that leads to no other record, and closes with its id. */
export class BindTagController extends BaseController<DbMenstruation, string> {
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
    // Asked again after the await, because the mode may have changed or the sheet been closed in
    // the meantime.
    if (this.isNfcMode && !this.isClosed) await this.startNfcScan()
  }

  async checkNfcAvailability() {
    this.isNfcAvailable = await nfc.isAvailable()
    if (!this.isNfcAvailable) this.statusText = noReader
  }

  /** Waits for a tag, and for the next one if that can't be taken. */
  async startNfcScan(statusText = '请将NFC标签靠近手机背面...') {
    if (!this.isNfcAvailable) return
    this.nfcFinish()
    // The old reading is aborted before its controller is replaced, as nothing could reach it
    // later. The signal is kept locally, so this run judges by its own reading and not by a later
    // one.
    const { signal } = (this.reading = new AbortController())
    Object.assign(this, { isScanning: true, statusText })
    try {
      const { id, hasData } = await nfc.readTag(signal)
      this.statusText = hasData ? '已读取标签数据' : `已检测到标签，ID: ${id}`
      const refusal = await this.take(id, signal)
      if (refusal && !signal.aborted) await this.startNfcScan(refusal)
    } catch (error) {
      // A failure after the abort must not overwrite the state of whatever came next.
      if (!signal.aborted) this.giveUp(error as Error)
    }
  }

  async onCode(text: string) {
    const refusal = await this.take(text)
    if (refusal) snackbar('提示', refusal)
  }

  nfcFinish() {
    this.isScanning = false
    this.reading.abort()
  }

  /** Closes with the id, or answers why it can't be taken. */
  private async take(tagId: string, signal?: AbortSignal) {
    if (!tagId) return '标签无法读取，请使用其他标签'
    const record = await findTaggedRecord(tagId)
    if (record && record !== this.argv) return '标签已被使用，请使用其他标签'
    // A code brings no signal and closes at once. A tag whose reading was aborted during the
    // lookup neither closes the sheet nor counts as refused.
    if (!signal?.aborted) this.popAndBack(tagId)
  }

  private giveUp(error: Error) {
    debugLog('No tag can be read', { error, tag: 'nfc' })
    this.nfcFinish()
    this.isNfcAvailable = !(error instanceof NoNfcReader)
    this.statusText = this.isNfcAvailable ? `扫描出错: ${error.message}` : noReader
  }
}
