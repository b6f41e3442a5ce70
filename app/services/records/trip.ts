import { clock } from '#app/base/clock.ts'
import type { JsonMap } from '#app/base/json.ts'
import { Lifetime, type Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { RetryRequestType } from '#app/data/menstruation/assistant-road.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'
import { keepFindings } from '#app/data/menstruation/keep-findings.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { EventReceiveProgress } from '#app/link/socket/messages/event-receive-progress.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { nextTry } from '#app/link/sync/next-try.ts'
import { mergePushed } from '#app/link/sync/pushes.ts'
import { fileAsRead } from './file-under-themes.ts'
import { Reply } from './reply.ts'
import { recordOf, SayContextError, SayContextResponseMessage } from './requests.ts'

/** Without a sign of life for so long, the server doesn't have the record, or lets it wait for the assistant. */
const patience = 30_000
/** So long the answer to a record that the server has may still come. */
const longestAnalysis = 300_000

const shortestRest = 30_000
const longestRest = 300_000

/** What the server sends without having been asked carries this one. */
export const noToken = 0

const underway = new Map<number, Trip>()

/** The record's own number of its calendar may be out of date: the server may have been set back since. */
export function sendAbout({ calendarUuid, calendarId }: DbMenstruation, request: object) {
  return WebSocketController.businessInstance.send(request, { calendarId: getCalendar(calendarUuid)?.remoteId ?? calendarId })
}

/**
 * One record's way over the socket to the assistant and back. While it lasts the uploader leaves the record
 * alone; at its end either the server has the record or the uploader gets it. An answer that is long in coming
 * holds up no edit: that takes a trip of its own.
 */
export class Trip {
  private readonly record: DbMenstruation
  private readonly reply: Reply
  private readonly life = new Lifetime()
  private readonly heard = Promise.withResolvers<void>()
  /** What the server says doesn't tell to which trip it belongs. */
  private readonly isAlone: boolean
  private isAtServer = false
  private isWaiting = false
  private cancelPatience: Cancel = () => {}

  static of = (uuid: number) => underway.get(uuid)

  static isUnderway({ uuid }: DbMenstruation) {
    const trip = underway.get(uuid)
    return trip !== undefined && !trip.isWaiting
  }

  static cancel = ({ uuid }: DbMenstruation) => underway.get(uuid)?.end()

  /** Waits until the server answers in any way, or the trip is over. */
  static whenHeard = ({ uuid }: DbMenstruation) => underway.get(uuid)?.heard.promise

  /** An earlier trip of the same record ends: what it carries is out of date. */
  constructor(record: DbMenstruation) {
    this.record = record
    this.reply = new Reply(record)
    this.isAlone = underway.get(record.uuid)?.isAtServer ?? true
    Trip.cancel(record)
    underway.set(record.uuid, this)
  }

  get isOver() {
    return underway.get(this.record.uuid) !== this
  }

  send(request: object) {
    const { record, life } = this
    const socket = WebSocketController.businessInstance
    life.own(record.watch(() => this.reply.show()))
    life.own(socket.addListener(EventReceiveProgress, (progress) => this.hearProgress(progress)))
    const { token } = sendAbout(record, request)
    life.own(socket.addListenerToken(token, ({ payload }) => this.hearAnswer(payload)))
    life.own(socket.addListenerToken(noToken, ({ payload }) => this.hearPushed(payload)))
    this.waitOn()
  }

  /**
   * Unless the server has the record the uploader takes it, and offers it again if it still wants the assistant. So it
   * does when another phone has had the record read again: then the answer is in the row, and no other one comes.
   */
  async turnBack(): Promise<unknown> {
    const { record, isAtServer } = this
    if (isAtServer && record.isRequesting) return this.waitForAnswer()
    this.end()
    await record.setIsRequesting(false, { isSave: false })
    // An earlier answer stands again, but beside words that nobody has read.
    const isUnread = !isAtServer && !record.isSync && !record.isDelete
    if (isUnread && record.analyzeResults) record.setUpdateAction(RetryRequestType.updateAndRetry)
    return record.saveRoad()
  }

  /** The server is there, but can't take it now: offered again at once it would go back and forth for ever. */
  rest() {
    const { record } = this
    if (WebSocketController.businessInstance.isConnected) record.syncAt = nextTry(record, shortestRest, longestRest)
    return this.turnBack()
  }

  private waitForAnswer() {
    this.isWaiting = true
    this.record.isCarried = false
    this.waitOn(longestAnalysis, () => this.giveUp())
  }

  private async giveUp() {
    const { record } = this
    this.end()
    if (record.isPermanentSync) await record.setIsRequesting(false)
  }

  /** The uploader takes the record on without the assistant; the user reads why. */
  async refuse(reason: string) {
    const { record } = this
    const isReadSince = record.isSync && !record.isPrivate && record.analyzeResults?.isProgress === false
    if (isReadSince) return this.turnBack()
    this.end()
    await record.setIsRequesting(false, { isSave: false })
    // It stays with the record when the uploader has taken that, a moment later: nobody has read it yet.
    record.setAttrObj(Object.assign(record.analyzeResults ?? new GptAnalyzeResults(), { error: reason }))
    if (!this.isAtServer && !record.isSync && !record.isPrivate) Object.assign(record, { isError: true, error: reason })
    await record.saveRoad()
  }

  private hearProgress({ uuid, text, isError }: EventReceiveProgress) {
    if (uuid !== this.record.uuid) return
    if (text === 'R:') this.isAtServer = this.isAlone && !this.record.isPrivate
    this.heard.resolve()
    this.waitOn()
    if (!isError) this.reply.hear(text)
  }

  async hearAnswer(answer: object) {
    if (answer instanceof SayContextResponseMessage) return answer.news ? this.join(answer.news) : this.arrive(answer)
    const isRefused = answer instanceof WebSocketErrorResponse && answer.data instanceof SayContextError
    return isRefused ? this.refuse(answer.error) : this.rest()
  }

  private async join(news: JsonMap) {
    await mergePushed(DbMenstruation.typeName, [news])
    return this.turnBack()
  }

  /** After a break of the link the answer comes on another one, where nobody knows what was asked. */
  private async hearPushed(answer: object) {
    if (recordOf(answer) === this.record.uuid) await this.hearAnswer(answer)
  }

  /**
   * Somebody may have written a later version than the one that was sent: the uploader finds out which stands.
   * A version that has come from the server meanwhile brings its own answer.
   */
  private async arrive({ message }: SayContextResponseMessage) {
    const { record } = this
    this.end()
    if (record.isPrivate) {
      keepFindings(record, message.dataRecord, await fileAsRead(record, message.classification))
      message.classification = record.theme
      // Where she has no answer the earlier one stands.
      if (message.error) message.context ||= record.analyzeResults?.context ?? ''
    }
    if (!record.isSync || record.isPrivate) record.setAttrObj(message)
    record.isCarried = record.isPermanentSync = false
    await record.saveRoad({ also: record.isPrivate ? ['keywords', 'theme', 'themeUuids'] : [] })
  }

  private waitOn(time = patience, lose = () => this.turnBack()) {
    this.cancelPatience()
    this.cancelPatience = clock.after(time, () => {
      lose().catch((error) => debugLog('A record could not be released', { error, tag: 'records' }))
    })
  }

  private end() {
    this.heard.resolve()
    this.cancelPatience()
    this.life.close()
    if (!this.isOver) underway.delete(this.record.uuid)
  }
}
