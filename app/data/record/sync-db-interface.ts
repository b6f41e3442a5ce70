import { generateUniqueId2 } from '#app/base/ids.ts'
import { toBoolean, toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { toEnum } from '#app/base/enums.ts'
import { getUserId } from '#app/base/login.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { collectionOf } from '#app/store/collection.ts'
import { Row, type SaveOptions, type WriteRules } from '#app/store/row.ts'
import { claim } from '#app/store/row-values.ts'
import type { ColumnsOf } from '#app/store/schema.ts'
import { keepAgreed } from './agreed.ts'
import { staysHere, StorageMode } from './storage-mode.ts'

/** The base of every record that travels to and from the server. */
export abstract class SyncDbInterface extends Row {
  /** Made by the app that created the record, and the same on all devices; 0 until the first save. */
  uuid = 0
  /** The server's id, once it has accepted the record. */
  remoteId?: number
  /** The server's id of the calendar; 0 while that has none. */
  calendarId = 0
  createdAt?: WallTime
  updatedAt?: WallTime
  /** The record waits with its upload until then. */
  syncAt?: WallTime
  /** False while a change waits for its upload. */
  isSync = false
  /** Nothing but changes that yield waits for its upload. */
  isYielding = false
  isDelete = false
  isError?: boolean
  error?: string
  /** The uploader leaves the record alone. */
  isPermanentSync = false
  storageMode: StorageMode = StorageMode.cloud
  /** Who has written in it what is to stay on this phone; 0 when it is for all who see the record. */
  keeperId = 0
  /** While the record differs from the server's: what `readAgreed` reads. */
  agreed?: string
  /** Whether the next save is a change by the user; not stored. */
  needSyncOnSave = true

  static readonly beforeWrite = keepAgreed

  static fromJson<T extends SyncDbInterface>(this: new () => T, json: JsonMap): T {
    const record = new this()
    record.fromJson(json)
    return record
  }

  /** An override calls this one first. */
  fromJson(json: JsonMap) {
    this.localId = Math.max(integerOf(json, 'local_id') ?? 0, 0)
    this.remoteId = integerOf(json, 'id')
    this.uuid = integerOf(json, 'uuid') ?? generateUniqueId2()
    this.createdAt = parseTime(json.created_at)
    this.updatedAt = parseTime(json.updated_at)
    this.isPermanentSync = toBoolean(json.is_permanent_sync) ?? false
    this.isDelete = toBoolean(json.is_delete) ?? false
    this.isSync = toBoolean(json.is_sync) ?? false
    this.calendarId = integerOf(json, 'calendar_id') ?? 0
    this.error = toText(json.error)
    this.isError = Boolean(this.error)
    this.storageMode = toEnum(json.storage_mode, StorageMode) ?? StorageMode.cloud
  }

  /** An override adds its keys to these. */
  toJson(): JsonMap {
    return {
      local_id: this.localId || null,
      id: this.remoteId ?? null,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      is_delete: this.isDelete,
      is_sync: this.isSync,
      calendar_id: this.calendarId,
      error: this.error ?? null,
      uuid: this.uuid,
      storage_mode: this.storageMode,
      is_permanent_sync: this.isPermanentSync,
    }
  }

  getSchema() {
    return collectionOf(this)
  }

  /** An override calls this one first. */
  async onSaveBefore() {
    this.setUuid()
    if (this.needSyncOnSave) this.markChanged()
    this.createdAt ??= this.updatedAt ?? now()
    this.needSyncOnSave = true
  }

  override async prepareSave({ isSync = true, yields = false }: SaveOptions): Promise<WriteRules> {
    if (isSync) this.isYielding = yields && (this.isSync || this.isYielding)
    this.needSyncOnSave = isSync
    await this.onSaveBefore()
    return isSync ? { ...changedRules, yields } : copyRules
  }

  markChanged() {
    this.updatedAt = now()
    this.isSync = false
    this.keeperId = staysHere(this.storageMode) ? getUserId() : 0
    claim(this.getSchema(), this, 'isSync')
  }

  /** What it says stays on this phone. In most tables the mode is a mere default: an override says where it counts. */
  get isPrivate() {
    return false
  }

  /** Asked before an upload; an override may hold the record back. */
  async canSync(): Promise<boolean> {
    return true
  }

  /** Asked before an upload that can wait; the record is asked again then. */
  async waitsUntil(): Promise<WallTime | undefined> {
    return undefined
  }

  /** The row as it is joined with what others wrote. An override makes an edit of a deletion that can be joined, too. */
  asEdit(): SyncDbInterface {
    return this
  }

  /** Whether this row only keeps the place of one that the server will make. */
  get isStandIn() {
    return false
  }

  /** Runs before a version from the server is stored. */
  async updateIncremental() {}

  /** The next save of this copy replaces the other's row. */
  copyItem(other: SyncDbInterface) {
    this.takeRowOf(other)
  }

  /** Runs on a row in which this phone's changes and those of others were joined. */
  onJoined(_versions: { before: SyncDbInterface; mine: SyncDbInterface; theirs: SyncDbInterface }) {}

  setUuid() {
    this.uuid ||= generateUniqueId2()
    return this.uuid
  }

  /** Stops the upload until somebody resets `isPermanentSync`. */
  setError(error: string) {
    this.isError = true
    this.error = error
    this.isPermanentSync = true
  }

  getCreated(): WallTime {
    return this.createdAt ?? now()
  }
}

/** A server's id that came meanwhile stays, and so does the mark of an edit that this copy never saw. */
const copyRules: WriteRules = { keep: ['remoteId'], guard: { columns: ['isSync'], by: 'updatedAt' } }

/** These say how a record travels, not what somebody wrote. */
export const travelMarks = ['updatedAt', 'isSync', 'isYielding', 'isPermanentSync', 'syncAt', 'isError', 'error', 'keeperId']

/**
 * An edit is later than the version it was made from, however wrong this device's clock is. A save that edits
 * nothing gets no later time: it would hide what others wrote meanwhile.
 */
export const changedRules: WriteRules = { keep: ['remoteId'], later: ['updatedAt'], marks: travelMarks }

export const syncedColumns = {
  uuid: 'int',
  remoteId: 'int',
  calendarId: 'int',
  createdAt: 'time',
  updatedAt: 'time',
  syncAt: 'time',
  isSync: 'bool',
  isYielding: 'bool',
  isDelete: 'bool',
  isError: 'bool',
  error: 'text',
  isPermanentSync: 'bool',
  storageMode: 'text',
  keeperId: 'int',
  agreed: 'text',
} as const satisfies ColumnsOf<SyncDbInterface>

/** An id that can't be read must not become a new one: the record would be doubled. */
export function integerOf(json: JsonMap, key: string) {
  const value = json[key]
  const integer = toInteger(value)
  if (integer === undefined && value !== undefined && value !== null) throw new TypeError(`"${key}" is no integer`)
  return integer
}
