/*
 * Reads calendar entries from JSON, writes them back, and derives from each what it is found by,
 * whether it is private and which files go ahead of it. What kind an entry is stands in its list
 * of event types, and memos have their own rules for privacy, files and storage mode. Rule, card
 * and looks are kept together in one JSON text, which the inherited methods work on. Saving fills
 * in the maker and the last reminder, unless the save is marked as not to be synced. The
 * collection at the end maps the fields to columns.
 */
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toBoolean, toInteger, toList, toText, type JsonMap } from '#app/base/json.ts'
import { getLoginUserId, getUserId } from '#app/base/login.ts'
import { toPoint, toPointMap } from '#app/base/points.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { members, type DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { documentIn, plainTextOf, readDocument } from '#app/data/document/document.ts'
import { filesIn } from '#app/data/document/files-in.ts'
import { waitForFiles } from '#app/data/file/waiting-files.ts'
import { isForUser } from '#app/data/record/kept-private.ts'
import { modeOfEdited, staysHere } from '#app/data/record/storage-mode.ts'
import { syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'
import { splitWords } from '#app/data/words/split-words.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { SaveOptions } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'
import { CountdownEvent } from './countdown-event.ts'
import { RepeatUnit } from './repeat/repeat-unit.ts'

/**
 * These values stand in the rows themselves. CountdownEvent compares with the text 'countdownDays'
 * directly, so that value has to be the same in both places.
 */
export const EventType = {
  task: 'task',
  childTask: 'child_task',
  countdownDays: 'countdownDays',
  notes: 'notes',
  birthdayRecord: 'birthdayRecord',
} as const
export type EventType = EnumOf<typeof EventType>

/** Whatever has its place on a calendar's time line: a task, a countdown, a birthday, a memo. */
export class DbCalendarEvent extends CountdownEvent {
  static readonly typeName = 'DbCalendarEvent'
  /**
   * The JSON text with the repeat rule, card type, colours and birthday photo; an empty object
   * where there are none.
   */
  attribute = '{}'
  calendarUuid?: number
  /** The user who made it. */
  userId?: number
  formName = ''
  /** The names of those it is for, as the text of a JSON list. */
  assignedString?: string
  /** The uuids of its steps, in order. */
  childUuids: string[] = []
  /** The uuid of the task that it is a step of, or of a countdown's category. */
  parentId?: number
  files?: string
  isMajor?: boolean
  myToDay?: boolean
  /** 1 is done. */
  status?: number
  isPinToTop?: number
  sort = 0
  /** "latitude,longitude" */
  location?: string
  locationName?: string
  /** A rich text as JSON. */
  remark?: string
  /**
   * Ringing doesn't go by this field: ringingRule reads the rule inside the attribute text.
   */
  repeatUnit: RepeatUnit = RepeatUnit.none
  /** Names of tags. */
  tags: string[] = []
  themeUuids: string[] = []
  /** The last reminder that was certain when the event was saved. */
  timerMaxTime?: WallTime

  /**
   * A missing attribute text becomes '{}', a missing form name an empty text, and a repeat unit
   * that toEnum can't place becomes none, so the rest of the class needs no checks for them. Other
   * optional fields are overwritten, too: what the JSON lacks doesn't keep its old value.
   */
  override fromJson(json: JsonMap) {
    required(json, 'uuid', toInteger)
    super.fromJson(json)
    this.title = toText(json.title)
    this.eventTime = parseTime(json.event_time)
    this.deadTime = parseTime(json.dead_time)
    this.timerMaxTime = parseTime(json.timer_max_time)
    this.eventType = toList(json.event_type, String)
    this.attribute = toText(json.attribute) ?? '{}'
    this.calendarUuid = toInteger(json.calendar_uuid)
    this.userId = toInteger(json.user_id)
    this.formName = toText(json.form_name) ?? ''
    this.assignedString = toText(json.assigned_string)
    this.childUuids = toList(json.children, String)
    this.parentId = toInteger(json.parent_id)
    this.files = toText(json.files)
    this.isMajor = toBoolean(json.is_major)
    this.myToDay = toBoolean(json.my_to_day)
    this.status = toInteger(json.status)
    this.isPinToTop = toInteger(json.is_pin_to_top)
    this.sort = required(json, 'sort', toInteger)
    this.location = toPoint(json.location)
    this.locationName = toText(json.location_name)
    this.remark = toText(json.remark)
    this.repeatUnit = toEnum(json.repeat_unit, RepeatUnit) ?? RepeatUnit.none
    this.tags = toList(json.tags, String)
    this.themeUuids = toList(json.theme_uuids, String)
  }

  override toJson(): JsonMap {
    // Nineteen characters reach to the seconds, as in 2027-01-02T08:00:00; a fraction behind them
    // is cut off.
    const json = {
      ...super.toJson(),
      title: this.title,
      event_time: this.eventTime?.slice(0, 19),
      dead_time: this.deadTime?.slice(0, 19),
      timer_max_time: this.timerMaxTime?.slice(0, 19),
      event_type: this.eventType,
      attribute: this.attribute,
      calendar_uuid: this.calendarUuid,
      user_id: this.userId,
      form_name: this.formName,
      assigned_string: this.assignedString,
      children: this.children,
      parent_id: this.parentId,
      files: this.files,
      is_major: this.isMajor,
      my_to_day: this.myToDay,
      status: this.status,
      is_pin_to_top: this.isPinToTop,
      sort: this.sort,
      location: toPointMap(this.location),
      location_name: this.locationName,
      remark: this.remark,
      repeat_unit: this.repeatUnit,
      tags: this.tags,
      theme_uuids: this.themeUuids,
    }
    // Only null and undefined are left out. A status of 0, a false, an empty text and an empty
    // list are still written.
    return Object.fromEntries(Object.entries(json).filter(([, value]) => (value ?? null) !== null))
  }

  /**
   * A second name for the attribute text, with no copy of its own: a change through either name
   * shows in both.
   */
  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }

  /**
   * The uuids as numbers, for the JSON. '12' becomes 12; a text that is no number, or one beyond
   * 2^53 - 1, which would be rounded to another uuid, is left out.
   */
  get children(): readonly number[] {
    return this.childUuids.map(Number).filter(Number.isSafeInteger)
  }

  get assignedNames(): string[] {
    try {
      return toList(this.assignedString).filter((name) => typeof name === 'string')
    } catch {
      // A malformed list means no names. Failing here would make words fail, too, and that is a
      // column of the collection.
      return []
    }
  }

  /** What the event is found by. */
  get words(): string[] {
    // A weekly letter is found by its tags and title, not by its text.
    const texts = [...this.tags, this.title ?? '', this.formName === 'weekly_letter' ? '' : this.remarkText]
    // Only tags, title and remark are split. Names, event types and attribute data go in whole, so
    // a name has to be looked up as it is written. The set drops words that occur twice.
    return [...new Set([...texts.flatMap(splitWords), ...this.assignedNames, ...this.eventType, ...this.getAttributeIndexData()])]
  }

  /** Fails when the remark is no rich text. */
  get remarkDelta() {
    // A missing or empty remark is an empty document and doesn't fail.
    return readDocument(this.remark)
  }

  /** The logged-in user's place in the event's calendar. */
  get userIndex(): DbCalendarUserIndex | undefined {
    // Looked up anew each time, so it follows a change of login. A deleted membership is passed
    // over, and without another one there is no place.
    return members.all.find(
      ({ calendarUuid, userId, isDelete }) => calendarUuid === this.calendarUuid && userId === getUserId() && !isDelete,
    )
  }

  /** Memos are as private as records; plans are there for all who share the calendar. */
  override get isPrivate() {
    // The storage mode alone doesn't make an event private: a task with the same mode isn't.
    return this.isMemo && staysHere(this.storageMode)
  }

  override async waitsUntil() {
    // A deleted event waits for no file. How long others wait is decided in waitForFiles, which
    // gets the time of the last update for it.
    return this.isDelete ? undefined : waitForFiles(this.shownFiles, this.updatedAt)
  }

  private get shownFiles() {
    const photo = this.getBirthdayPhoto()
    // For a memo these are the files embedded in its remark, and none if the remark is malformed.
    // Any other event has its birthday photo at most: files in its remark, its background image
    // and the files field don't hold it back.
    return this.isMemo ? filesIn(documentIn(this.remark) ?? []) : photo ? [photo.getNetworkUri()] : []
  }

  override markChanged() {
    // Only memos take their mode from the calendar. One without a calendar asks for number 0, and
    // where no calendar is found the mode is worked out without the calendar's setting.
    if (this.isMemo) this.storageMode = modeOfEdited(this, getCalendar(this.calendarUuid ?? 0)?.getStorageModel())
    super.markChanged()
  }

  private get isMemo() {
    // Event types are a list, so an event that has others besides this one is a memo as well.
    return this.eventType.includes(EventType.notes)
  }

  override async prepareSave(options: SaveOptions) {
    // Syncing is assumed unless the caller says otherwise; a save with isSync false keeps maker
    // and last reminder as they are.
    const { isSync = true } = options
    if (isSync) {
      // Whoever edits the event later doesn't become its maker.
      this.userId ??= getLoginUserId()
      // Worked out anew each time, so an event that has lost its rule loses its old last reminder,
      // too.
      this.timerMaxTime = this.ringingRule?.getMaxDateTime()
    }
    return super.prepareSave(options)
  }

  /**
   * Words with formats and embedded things are left out by plainTextOf. A malformed remark counts
   * as empty, so that the event can still be found by title and tags.
   */
  private get remarkText() {
    try {
      return plainTextOf(this.remarkDelta)
    } catch {
      return ''
    }
  }
}

/**
 * A new field needs its column here besides its lines in fromJson and toJson. The words have a
 * getter and no setter, so they are listed as derived: a stored value couldn't be assigned to
 * them. The paired indexes start with the calendar, which suits looking for a span of time within
 * one calendar.
 */
export const dbCalendarEvents = defineCollection({
  type: DbCalendarEvent as RowType<DbCalendarEvent>,
  columns: {
    ...syncedColumns,
    attribute: 'json',
    calendarUuid: 'int',
    userId: 'int',
    formName: 'text',
    title: 'text',
    eventTime: 'time',
    deadTime: 'time',
    timerMaxTime: 'time',
    eventType: 'list',
    assignedString: 'text',
    childUuids: 'list',
    parentId: 'int',
    files: 'text',
    isMajor: 'bool',
    myToDay: 'bool',
    status: 'int',
    isPinToTop: 'int',
    sort: 'int',
    location: 'text',
    locationName: 'text',
    remark: 'text',
    repeatUnit: 'text',
    tags: 'list',
    themeUuids: 'list',
    words: 'list',
  },
  derived: ['words'],
  shown: isForUser,
  unique: ['uuid'],
  indexes: [
    'remoteId',
    'isSync',
    ['calendarUuid', 'eventTime'],
    ['calendarUuid', 'deadTime'],
    ['calendarUuid', 'updatedAt'],
    'parentId',
  ],
})
