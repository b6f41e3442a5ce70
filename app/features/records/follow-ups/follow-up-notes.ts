import { shallowReactive } from 'vue'
import type { EnumOf } from '#app/base/enums.ts'
import type { Disposable } from '#app/base/lifetime.ts'
import { compareTimes, type Day, type WallTime } from '#app/base/time.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { getSearchIndexValue } from '#app/data/record/attribute-mixin.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import type { HeatIntensity } from '#app/kit/charts/heat.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { heatOfDays } from './note-heat.ts'

export const CommentModeType = { record: 'record', calendar: 'calendar' } as const
export type CommentModeType = EnumOf<typeof CommentModeType>

const byDate = (one: DbMenstruation, other: DbMenstruation) =>
  compareTimes(one.getDate(), other.getDate()) || compareTimes(one.getCreated(), other.getCreated())

/** A record and the notes that follow it up, seen from any of them. */
export class FollowUpNotes implements Disposable {
  /** The notes with the record that they follow; empty as long as there are no notes. */
  comments: readonly DbMenstruation[] = []
  /** Only days with notes. */
  commentHeatMap: ReadonlyMap<Day, HeatIntensity> = new Map()
  /** The oldest first. */
  isAscending = false
  commentMode: CommentModeType = CommentModeType.record
  /** Until then nobody knows whether there are notes. */
  isLoaded = false
  reading?: FollowedRows
  readonly event: DbMenstruation
  private readonly calendarUuid: number
  private readonly rootUuid: number

  constructor(event: DbMenstruation, calendarUuid: number) {
    this.event = event
    this.calendarUuid = calendarUuid
    this.rootUuid = event.getParentUuid() ?? event.setUuid()
    return shallowReactive(this)
  }

  /** The record that all notes follow; none while it is loaded, or once it is deleted. */
  get rootEvent(): DbMenstruation | undefined {
    return [this.event, ...this.comments].find(({ uuid }) => uuid === this.rootUuid)
  }

  /** Shows the notes now and after every change, until it is disposed. */
  load() {
    const { calendarUuid, rootUuid, event } = this
    const stored = dbMenstruations.where({ isDelete: false })
    const notesOf = (uuid: number) =>
      stored.where({ calendarUuid }, ({ words }) => words.has(getSearchIndexValue(DbAttributes.parentId, uuid)))
    // Once the record is deleted, what is added to one of its notes follows that note.
    const questions = [stored.where({ uuid: rootUuid }), notesOf(rootUuid), notesOf(event.uuid)]
    const find = async () => (await Promise.all(questions.map((question) => question.find()))).flat()
    const show = (family: readonly DbMenstruation[]) => {
      this.show(family)
      this.isLoaded = true
    }
    this.reading ??= new FollowedRows(() => liveQuery([dbMenstruations], find, show))
  }

  /** A note that was just saved needn't wait for the next reading. */
  add(note: DbMenstruation) {
    this.show([this.event, ...this.comments, note])
  }

  toggleSortOrder() {
    this.isAscending = !this.isAscending
    this.show(this.comments)
  }

  toggleCommentDisplayMode() {
    const { record, calendar } = CommentModeType
    this.commentMode = this.commentMode === record ? calendar : record
  }

  /** Where the heat calendar begins. */
  getFirstEventDate(): WallTime {
    const oldest = this.comments.at(this.isAscending ? 0 : -1) ?? this.event
    return oldest.getDate()
  }

  dispose() {
    this.reading?.dispose()
  }

  private show(found: readonly DbMenstruation[]) {
    const family = [...new Set(found)].sort(byDate)
    const hasNotes = family.some(({ uuid }) => uuid !== this.rootUuid)
    if (!this.isAscending) family.reverse()
    this.comments = hasNotes ? family : []
    this.commentHeatMap = heatOfDays(this.comments)
  }
}
