import { clock } from '#app/base/clock.ts'
import { Lifetime, type Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { EventReceiveProgress } from '#app/link/socket/messages/event-receive-progress.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { Reply } from './reply.ts'
import { SayContextError, SayContextResponseMessage } from './requests.ts'

/** Without a sign of life for so long, the server doesn't have the record. */
const patience = 30_000
/** So long the answer to a record that the server has may still come down with its changes. */
const longestAnalysis = 300_000

const underway = new Map<number, Trip>()

/**
 * One record's way over the socket to the assistant and back. While it lasts the uploader leaves the record
 * alone; at its end either the server has the record or the uploader gets it.
 */
export class Trip {
  private readonly record: DbMenstruation
  private readonly reply: Reply
  private readonly life = new Lifetime()
  private readonly heard = Promise.withResolvers<void>()
  /** Pieces of an answer don't say to which trip they belong. */
  private readonly isFirst: boolean
  private isAtServer = false
  private cancelPatience: Cancel = () => {}

  static isUnderway = ({ uuid }: DbMenstruation) => underway.has(uuid)

  static cancel = ({ uuid }: DbMenstruation) => underway.get(uuid)?.end()

  /** Waits until the server answers in any way, or the trip is over. */
  static whenHeard = ({ uuid }: DbMenstruation) => underway.get(uuid)?.heard.promise

  /** An earlier trip of the same record ends: what it carries is out of date. */
  constructor(record: DbMenstruation) {
    this.record = record
    this.reply = new Reply(record)
    this.isFirst = !Trip.isUnderway(record)
    Trip.cancel(record)
    underway.set(record.uuid, this)
  }

  get isOver() {
    return underway.get(this.record.uuid) !== this
  }

  send(request: object) {
    const { record, life } = this
    const socket = WebSocketController.businessInstance
    record.calendarId ||= getCalendar(record.calendarUuid)?.remoteId ?? 0
    life.own(socket.addListener(EventReceiveProgress, (progress) => this.hearProgress(progress)))
    const { token } = socket.send(request, { calendarId: record.calendarId })
    life.own(socket.addListenerToken(token, ({ payload }) => this.hearAnswer(payload)))
    this.waitOn()
  }

  /** The uploader takes the record, and offers it again if it still wants the assistant. */
  async turnBack(): Promise<unknown> {
    this.end()
    if (!this.isAtServer) return this.record.setIsRequesting(false)
    // An edit made from now on has no trip that would take it along.
    this.record.isCarried = false
    clock.after(longestAnalysis, () => this.giveUp())
  }

  private giveUp() {
    const { record } = this
    const isWaiting = record.isPermanentSync && !record.isError && !Trip.isUnderway(record)
    if (isWaiting) void record.setIsRequesting(false)
  }

  /** The record goes on without the assistant; the user reads why. */
  async refuse(reason: string) {
    this.end()
    await this.record.setIsRequesting(false, { isSave: false })
    this.record.setError(reason)
    await this.record.saveRoad()
  }

  private hearProgress({ uuid, text }: EventReceiveProgress) {
    if (uuid !== this.record.uuid) return
    this.isAtServer = this.isFirst
    this.heard.resolve()
    this.waitOn()
    this.reply.hear(text)
  }

  private async hearAnswer(answer: object) {
    if (answer instanceof SayContextResponseMessage) return this.arrive(answer)
    const isRefused = answer instanceof WebSocketErrorResponse && answer.data instanceof SayContextError
    return isRefused ? this.refuse(answer.error) : this.turnBack()
  }

  /**
   * Somebody may have written a later version than the one that was sent: the uploader finds out which stands.
   * A version that has come from the server meanwhile brings its own answer.
   */
  private async arrive({ message }: SayContextResponseMessage) {
    const { record } = this
    this.end()
    if (!record.isSync) record.setAttrObj(message)
    record.isCarried = record.isPermanentSync = false
    await record.saveRoad()
  }

  private waitOn() {
    this.cancelPatience()
    this.cancelPatience = clock.after(patience, () => {
      this.turnBack().catch((error) => debugLog('A record could not be released', { error, tag: 'records' }))
    })
  }

  private end() {
    this.heard.resolve()
    this.cancelPatience()
    this.life.close()
    if (!this.isOver) underway.delete(this.record.uuid)
  }
}
