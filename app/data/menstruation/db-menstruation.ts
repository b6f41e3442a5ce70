import { eventBus } from '#app/base/events.ts'
import { realOrNull, toInteger, toList, toMap, toReal, toText, writeJson, type JsonMap } from '#app/base/json.ts'
import { toPoint, toPointMap, type Point } from '#app/base/points.ts'
import { getTimeOfDay, toHHMM } from '#app/base/time-of-day.ts'
import { add, now, parseTime, type WallTime } from '#app/base/time.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { documentIn } from '#app/data/document/document.ts'
import { filesIn } from '#app/data/document/files-in.ts'
import { filesOnTheWay, waitForFiles } from '#app/data/file/waiting-files.ts'
import type { FLMapViewLocation } from '#app/data/places/map-places.ts'
import { getNfcId } from '#app/data/record/db-attributes.ts'
import { isForUser } from '#app/data/record/kept-private.ts'
import { isReadable, modeOfEdited } from '#app/data/record/storage-mode.ts'
import { syncedColumns, type SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { defineCollection } from '#app/store/collection.ts'
import { patchJson, readExactly } from '#app/store/json-text.ts'
import { isSame } from '#app/store/merge.ts'
import { saveAll, type SaveOptions } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'
import { assistantRoad, RetryRequestType } from './assistant-road.ts'
import '../registered-types.ts'
import { DbMenstruationAttributes } from './attributes.ts'
import { DuskLeafDiaryOpenaiResult } from './dusk-leaf-diary.ts'
import { GptAnalyzeResults } from './gpt-analyze-results.ts'
import { plainText } from './plain-text.ts'
import { EventDeleteMenstruation, EventEditorMenstruation } from '../app-events/record-events.ts'
import { keepPhotos } from './record-photos.ts'
import { ThemedRecord } from './themed-record.ts'
import { toAmount } from './values/amounts.ts'
import { countWords } from './word-count.ts'

/** A record of any type: a diary page, a voice note, a feeding, an expense. Its form says which. */
export class DbMenstruation extends ThemedRecord {
  static readonly typeName = 'DbMenstruation'
  userId = 0
  /** What the record is about in time: the day under which it is filed, and its place in that day. */
  date?: WallTime
  attribute = '{}'
  /** "latitude,longitude" */
  location?: string
  locationName?: string
  /** Names of tags. */
  keywords: string[] = []
  /** Words that the form and the payload want the record to be found by, and marks such as "timer_active". */
  indexWords: string[] = []
  /** Sub-categories. */
  classOf: string[] = []
  /** What a voice record consists of, such as "voice_record_image". */
  recordType: string[] = []
  wordCount = 0
  /** Payload key → "HH:mm" of its last change, as a JSON object. */
  lastTimeString = ''
  /** The category of a bookkeeping entry. */
  reservedStringFields?: string
  /** The amount of a bookkeeping entry. */
  reservedNumberFields3?: number
  // The server has these, too; no feature reads them.
  recordFunction: string[] = []
  reservedStringFields2?: string
  reservedStringFields3?: string
  reservedNumberFields?: number
  reservedNumberFields2?: number

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.userId = toInteger(json.user_id) ?? 0
    this.wordCount = toInteger(json.word_count) ?? 0
    this.recordFunction = toList(json.record_function, String)
    this.theme = toList(json.theme, String)
    this.classOf = toList(json.class_of, String)
    this.themeUuids = toList(json.theme_uuids, String)
    this.recordType = toList(json.record_type, String)
    this.calendarUuid = toInteger(json.calendar_uuid) ?? 0
    this.date = parseTime(json.event_date)
    this.dataString = toText(json.content) ?? ''
    this.keywords = toList(json.keywords, String)
    this.lastTimeString = toText(json.last_time) ?? ''
    this.formName = toText(json.form_name) ?? ''
    this.indexWords = toList(json.index_words, String)
    this.attribute = toText(json.attribute) ?? '{}'
    this.location = toPoint(json.location)
    this.locationName = toText(json.location_name)
    this.reservedStringFields = toText(json.reserved_string_fields)
    this.reservedStringFields2 = toText(json.reserved_string_fields2)
    this.reservedStringFields3 = toText(json.reserved_string_fields3)
    this.reservedNumberFields = toReal(json.reserved_number_fields)
    this.reservedNumberFields2 = toReal(json.reserved_number_fields2)
    this.reservedNumberFields3 = toReal(json.reserved_number_fields3)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      user_id: this.userId,
      word_count: this.wordCount,
      record_function: this.recordFunction,
      theme: this.theme,
      class_of: this.classOf,
      theme_uuids: this.themeUuids,
      record_type: this.recordType,
      calendar_uuid: this.calendarUuid,
      event_date: this.date?.slice(0, 19) ?? null,
      content: this.dataString,
      keywords: this.keywords,
      last_time: this.lastTimeString,
      form_name: this.formName,
      index_words: this.indexWords,
      attribute: this.attribute,
      location: toPointMap(this.location),
      location_name: this.locationName ?? null,
      reserved_string_fields: this.reservedStringFields ?? null,
      reserved_string_fields2: this.reservedStringFields2 ?? null,
      reserved_string_fields3: this.reservedStringFields3 ?? null,
      reserved_number_fields: realOrNull(this.reservedNumberFields),
      reserved_number_fields2: realOrNull(this.reservedNumberFields2),
      reserved_number_fields3: realOrNull(this.reservedNumberFields3),
    }
  }

  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }

  /** What the record is found by; each payload is one element, with all its text. */
  get words(): string[] {
    const texts = Object.values(this.data).flatMap((value) =>
      Array.isArray(value) ? value.filter((element) => typeof element === 'string') : plainText(value),
    )
    const tagId = this.getTagId()
    const names = [this.formName, ...Object.keys(this.data), this.locationName ?? '', tagId ? getNfcId(tagId) : '']
    return [...new Set([...texts, ...names, ...this.getAttributeIndexData()])].filter(
      (word) => word !== '' && word !== 'null',
    )
  }

  get moodIndex(): number | undefined {
    return this.analyzeResults?.getMoodIndex()
  }

  /** What the assistant found in the words, each as `readAmount` takes it. */
  get amounts(): string[] {
    return this.getSharedQuantity().flatMap(({ sharedValueMap }) =>
      Object.entries(sharedValueMap).map(([name, value]) => toAmount(name, value)),
    )
  }

  getDate(): WallTime {
    return this.date ?? now()
  }

  addKeywords(words: readonly string[]) {
    this.keywords = [...new Set([...this.keywords, ...words])]
  }

  /** An empty text leaves the count as it was. */
  initWordCount() {
    if (this.say) this.wordCount = countWords(this.say)
  }

  setLocationForLatLng({ lat, lng }: Point) {
    this.location = `${lat},${lng}`
  }

  /** A place that the user has picked on the map. */
  setLocation({ location, thoroughfare }: FLMapViewLocation) {
    this.location = String(location)
    this.locationName = thoroughfare
  }

  getLastTimeFor(key: string): string | undefined {
    return toText(toMap(this.lastTimeString)?.[key])
  }

  updateKeyLastTime(key: string) {
    this.lastTimeString = writeJson({ ...toMap(this.lastTimeString), [key]: toHHMM(getTimeOfDay(now())) })
  }

  /** Takes one payload out of the record. */
  deleteDataFor(key: string) {
    if (!(key in this.data)) return
    const { [key]: _, ...others } = this.data
    this.writeData(others)
    this.updateKeyLastTime(key)
  }

  /** Saves an edit; where the assistant reads the record, it reads it again. */
  async editorSave(options?: SaveOptions) {
    eventBus.fire(new EventEditorMenstruation(this))
    if (this.isAnalysed()) this.setUpdateAction(RetryRequestType.updateAndRetry)
    this.isCarried = this.isAnalysed() && assistantRoad().isOpen()
    const localId = await this.save(options)
    if (this.isCarried) void this.retryRequestGpt(RetryRequestType.updateAndRetry)
    return localId
  }

  /** If that can't be stored, the record is there as before. */
  async delete() {
    await this.deleteWithAccounting()
    if (this.isRequesting) assistantRoad().cancel(this)
    await this.setIsRequesting(false, { isSave: false })
    this.isDelete = true
    this.syncAt = add(now(), { seconds: 3 })
    try {
      await this.save()
    } catch (error) {
      this.isDelete = false
      throw error
    }
    eventBus.fire(new EventDeleteMenstruation(this))
  }

  /** Deletes the bookkeeping entries that the server has made of this record. It does so, too, if the record stays deleted. */
  async deleteWithAccounting() {
    const made = ['accounting_income', 'accounting_expense'].flatMap((key) =>
      this.getAttrList(key, toInteger),
    )
    const ids = made.filter((id) => id !== undefined)
    if (!ids.length) return
    // They are dated like the record; by its id alone another row could be meant, if the server has lost this one.
    const found = await dbMenstruations.where({ isDelete: false }, ({ remoteId }) => remoteId.isIn(ids)).find()
    const entries = found.filter(({ createdAt }) => createdAt === this.createdAt)
    for (const entry of entries) {
      entry.setAttr(DbMenstruationAttributes.isDeletedWithRecord, true)
      Object.assign(entry, { isDelete: true, syncAt: add(now(), { seconds: 4 }) })
    }
    await saveAll(entries)
  }

  /** The date travels without its fraction; with one, cards would change places once they are synced. */
  override async onSaveBefore() {
    await super.onSaveBefore()
    this.date = this.date && `${this.date.slice(0, 19)}.000000`
  }

  /** An edit that has come from elsewhere doesn't take away what its writer never saw; then it goes up again, soon. */
  override copyItem(other: SyncDbInterface) {
    super.copyItem(other)
    if (!keepPhotos(this, other as DbMenstruation)) return
    const updatedAt = add(this.updatedAt ?? now(), { microseconds: 1 })
    Object.assign(this, { updatedAt, isSync: false, isYielding: true, syncAt: add(now(), { seconds: 1 }) })
  }

  /** Whoever deletes what is ticked on a day takes back what he saw, not what others tick there meanwhile. */
  override asEdit() {
    if (!this.isDelete || !this.ticks) return this
    const emptied = DbMenstruation.of({ ...this, isDelete: false })
    emptied.mergeDataString({ [this.formName]: [] })
    return emptied
  }

  private get ticks() {
    const chosen = this.data[this.formName]
    return Array.isArray(chosen) ? chosen : undefined
  }

  /** Without a tick the day has no record. Photos that somebody put in or took out stay so, and the assistant's words stand. */
  override onJoined({ before, mine, theirs }: Record<'before' | 'mine' | 'theirs', DbMenstruation>) {
    this.isDelete ||= this.ticks?.length === 0
    keepPhotos(this, mine, theirs)
    keepPhotos(this, theirs, mine)
    if (this.isVoiceRecord()) this.initWordCount()
    const key = GptAnalyzeResults.typeName
    const { [key]: answer } = readExactly(theirs.attribute || '{}')
    if (answer && !isSame(answer, readExactly(before.attribute || '{}')[key]))
      this.attribute = patchJson(this.attribute, { [key]: answer })
  }

  /** Others shall get a photo before the record that shows it; what somebody wrote doesn't wait for that. */
  override async waitsUntil() {
    if (this.isDelete) return undefined
    const diary = this.formName === 'calendar_journal' ? this.findContext(DuskLeafDiaryOpenaiResult)?.diary : undefined
    if (diary) return waitForFiles(filesIn(documentIn(diary) ?? []), this.updatedAt)
    if (!this.isYielding || !this.isVoiceRecord()) return undefined
    const isWaiting = (await filesOnTheWay(this.voiceRecordContext.images)).length > 0
    return isWaiting ? add(now(), { seconds: 15 }) : undefined
  }

  /** A change goes up by itself, unless the socket carries it or the calendar keeps to this phone. */
  override markChanged() {
    this.storageMode = modeOfEdited(this, getCalendar(this.calendarUuid)?.getStorageModel())
    super.markChanged()
    this.isCarried &&= isReadable(this.storageMode)
    this.isPermanentSync = this.isCarried
  }
}

export const dbMenstruations = defineCollection({
  type: DbMenstruation as RowType<DbMenstruation>,
  columns: {
    ...syncedColumns,
    userId: 'int',
    calendarUuid: 'int',
    formName: 'text',
    date: 'time',
    dataString: 'json',
    attribute: 'json',
    location: 'text',
    locationName: 'text',
    keywords: 'list',
    indexWords: 'list',
    theme: 'list',
    themeUuids: 'list',
    classOf: 'list',
    recordType: 'list',
    recordFunction: 'list',
    wordCount: 'int',
    lastTimeString: 'json',
    reservedStringFields: 'text',
    reservedStringFields2: 'text',
    reservedStringFields3: 'text',
    reservedNumberFields: 'real',
    reservedNumberFields2: 'real',
    reservedNumberFields3: 'real',
    words: 'list',
    moodIndex: 'int',
    amounts: 'list',
    isForReading: 'bool',
  },
  derived: ['words', 'moodIndex', 'amounts', 'isForReading'],
  shown: isForUser,
  unique: ['uuid'],
  indexes: [
    'remoteId',
    'isSync',
    'isError',
    ['calendarUuid', 'date'],
    ['calendarUuid', 'formName', 'date'],
    ['calendarUuid', 'updatedAt'],
    ['calendarUuid', 'createdAt'],
  ],
})

/** All records of a calendar, deleted ones too. */
export const dbWhereMenstruation = ({ uuid }: { uuid: number }) =>
  dbMenstruations.where({ calendarUuid: uuid })
