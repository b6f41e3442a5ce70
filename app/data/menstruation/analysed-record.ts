import { toBoolean, toList, toMap, toText } from '#app/base/json.ts'
import { add, now } from '#app/base/time.ts'
import { isReadable, StorageMode, staysHere } from '#app/data/record/storage-mode.ts'
import { assistantRoad, RetryRequestType } from './assistant-road.ts'
import { DbMenstruationAttributes } from './attributes.ts'
import type { DbMenstruation } from './db-menstruation.ts'
import { GptAnalyzeResults } from './gpt-analyze-results.ts'
import { PayloadRecord } from './payload-record.ts'
import { AppsContextSharedQuantity } from './values/shared-quantity.ts'
import { SharedValueType } from './values/shared-value-model.ts'
import { voiceForms, VoiceRecordContext } from './voice-record-context.ts'

/** After this many seconds without an end an analysis counts as lost. */
const patience = 300

const requestAction = 'request_action'

const analysedForms = new Set<string>(['', ...voiceForms.filter((form) => form !== 'voice_record_lbs')])

/** Where a record stands with the assistant. All of it is stored but the first three fields. */
export abstract class AnalysedRecord extends PayloadRecord {
  /** The socket brings the record to the server, so the uploader leaves it alone. */
  isCarried = false
  /** How much of its files is on the server, 0 to 1, while they are being sent. */
  uploadProgress?: number
  /** The assistant has written all of its answer. */
  isReplyDone = false

  get analyzeResults(): GptAnalyzeResults | undefined {
    return this.findAttr(GptAnalyzeResults)
  }

  /** The assistant is at work on this record, or about to be. */
  get isRequesting(): boolean {
    const results = this.analyzeResults
    const since = results?.startedAt ?? this.createdAt
    if (!results?.isProgress || this.error || !since) return false
    return now() <= add(since, { seconds: patience })
  }

  /** The assistant is at work on new words, but has said none: what stands there is its earlier answer. */
  get isAnsweredAnew(): boolean {
    return this.isRequesting && this.analyzeResults?.context === this.storedResults?.Context
  }

  /** Why the server or its assistant couldn't take the record. */
  get failure(): string | undefined {
    return (this.isError && this.error) || this.analyzeResults?.error
  }

  /** Begins or gives up an analysis. The save doesn't count as a change by the user. */
  async setIsRequesting(isRequesting: boolean, { isSave = true, silent = false } = {}) {
    if (isRequesting) this.beginAnalysis()
    else this.endAnalysis()
    this.isCarried = this.isPermanentSync = isRequesting
    return isSave ? this.saveRoad({ silent }) : undefined
  }

  /** Stores where the record stands; what the user is writing in it waits for its own save. */
  saveRoad({ silent = false, also = [] as ('keywords' | 'theme' | 'themeUuids')[] } = {}) {
    const only = ['attribute', 'isSync', 'isPermanentSync', 'isError', 'error', 'syncAt', ...also] as const
    return this.save({ isSync: false, silent, only })
  }

  removeGptAnalyzeResults() {
    this.removeAttr(GptAnalyzeResults.typeName)
  }

  /** The user may ask for an analysis. */
  isRetryRequest(): boolean {
    if (!isReadable(this.storageMode)) return false
    if (this.failure) return true
    return !this.isRequesting && (this.analyzeResults?.isProgress ?? true)
  }

  isSkipGptRequest(): boolean {
    const isWanted = this.isVoiceRecord() ? this.voiceRecordContext.textIsNeedAiAnalysis : true
    return !isWanted || this.flag(DbMenstruationAttributes.isSkipGptRequest)
  }

  /** Records of this kind go to the assistant when they are written or edited. */
  isAnalysed(): boolean {
    if (!analysedForms.has(this.formName) || !isReadable(this.storageMode)) return false
    return !this.isSkipGptRequest() && !this.isCancelGptRequest()
  }

  override get isPrivate() {
    return staysHere(this.storageMode)
  }

  /** The record stays on this phone, and the assistant is still to read its words. */
  get isForReading() {
    return this.storageMode === StorageMode.smart && this.wantsAnalysis()
  }

  /** A record that waits for an analysis takes the socket, where it gets one. */
  override async canSync(): Promise<boolean> {
    return !this.wantsAnalysis()
  }

  /** What was refused there doesn't wait. */
  private wantsAnalysis() {
    if (this.isDelete || this.isError || !this.isAnalysed()) return false
    const isAnswered = this.analyzeResults?.isProgress === false
    return !isAnswered || this.containsKey(requestAction)
  }

  /** What the next request to the assistant must ask for; reading it takes it away. */
  getUpdateAction(): RetryRequestType {
    const isUpdate = this.getAttr(requestAction) === RetryRequestType.updateAndRetry
    this.removeAttr(requestAction)
    return isUpdate ? RetryRequestType.updateAndRetry : RetryRequestType.none
  }

  setUpdateAction(action: RetryRequestType) {
    if (action === RetryRequestType.none) this.removeAttr(requestAction)
    else this.setAttr(requestAction, action)
  }

  isGptResultEmpty(): boolean {
    return !this.analyzeResults?.context
  }

  isVoiceRecord(): boolean {
    return this.getFormContext() instanceof VoiceRecordContext
  }

  get voiceRecordContext(): VoiceRecordContext {
    const context = this.getFormContext()
    if (context instanceof VoiceRecordContext) return context
    throw new TypeError(`A record of the form ${this.formName} has no voice payload`)
  }

  get say(): string {
    return this.voiceRecordContext.say
  }

  hasAttachments(): boolean {
    return this.voiceRecordContext.hasAttachments()
  }

  isAudioRecord(): boolean {
    return this.voiceRecordContext.isAudio()
  }

  setIsNeedAIAnalysis(isNeeded: boolean) {
    this.setAttr(DbMenstruationAttributes.isNeedAIAnalysis, isNeeded)
  }

  isGptQueuing(): boolean {
    return this.flag(DbMenstruationAttributes.isGptQueuing)
  }

  getGptQueuingPosition(): string {
    return this.getAttr(DbMenstruationAttributes.gptQueuingPosition, toText) ?? '0'
  }

  isCancelGptRequest(): boolean {
    return this.flag(DbMenstruationAttributes.cancelGptRequest)
  }

  /** Leaves the assistant's queue; the other phones learn of it like of any change. */
  async cancelGptQueuing() {
    this.removeAttr(DbMenstruationAttributes.isGptQueuing)
    this.removeAttr(DbMenstruationAttributes.gptQueuingPosition)
    this.setAttr(DbMenstruationAttributes.cancelGptRequest, true)
    assistantRoad().cancel(this as unknown as DbMenstruation)
    await this.setIsRequesting(false, { isSave: false })
    return this.save()
  }

  retryRequestGpt(action: RetryRequestType = RetryRequestType.none): Promise<unknown> {
    return assistantRoad().retry(this as unknown as DbMenstruation, action)
  }

  getSharedQuantity(): AppsContextSharedQuantity[] {
    return this.getAttrList('sharedQuantity', toMap).flatMap((json) =>
      json ? AppsContextSharedQuantity.fromJson(json) : [],
    )
  }

  getSharedValueByKey(key: string) {
    return this.getSharedQuantity().find(({ sharedValueMap }) => key in sharedValueMap)?.sharedValueMap[key]
  }

  /** The names of the numbers that no card shows. */
  getSharedValueDataAndNotCard(): string[] {
    const isLoose = ({ cardJson }: AppsContextSharedQuantity) => !toList(cardJson?.shared_value).length
    const values = this.getSharedQuantity()
      .filter(isLoose)
      .flatMap(({ sharedValueMap }) => Object.entries(sharedValueMap))
    return [...new Set(values.flatMap(([key, { valType }]) => (valType === SharedValueType.num ? key : [])))]
  }

  /** Without what the assistant is writing just now. */
  private get storedResults() {
    return toMap(this.attrMap[GptAnalyzeResults.typeName])
  }

  private flag(key: DbMenstruationAttributes) {
    return this.getAttr(key, toBoolean) ?? false
  }

  private beginAnalysis() {
    const results = this.analyzeResults ?? new GptAnalyzeResults()
    this.setAttrObj(Object.assign(results, { isProgress: true, startedAt: now(), error: undefined }))
    this.removeAttr(DbMenstruationAttributes.cancelGptRequest)
    Object.assign(this, { isError: false, error: undefined, isReplyDone: false })
  }

  /** What the assistant had begun to write is dropped; an earlier answer stands again. */
  private endAnalysis() {
    const stored = this.storedResults
    if (!stored?.isProgress) return
    if (!stored.Context) return this.removeGptAnalyzeResults()
    this.setAttrObj(GptAnalyzeResults.fromJson({ ...stored, isProgress: false }))
  }
}
