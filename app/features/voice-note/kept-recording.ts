import { generateUniqueId2 } from '#app/base/ids.ts'
import { parseJson, writeJson } from '#app/base/json.ts'
import { now, type WallTime } from '#app/base/time.ts'
import { getCalendar, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoFileType, DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { readLocalFile } from '#app/data/file/local-copy.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { files } from '#app/platform/files.ts'
import { getMainCalendar } from '#app/services/calendars/user-calendars.ts'
import { draftNamed, draftsNamed, type DbDraft } from '#app/store/db-drafts.ts'

/** All that must be known to make a record of the file alone. */
interface Note {
  number: number
  createdAt: WallTime
  fileExt: string
  calendarUuid: number
  /** Of the page for which it is recorded; its calendar's without one. */
  storageMode?: StorageMode
  /** Milliseconds. */
  length: number
}

const names = 'voice note '

/** A recording that grows in its own file on this phone. It is there until it is saved or removed, whenever the app ends. */
export class KeptRecording {
  readonly draft: DbDraft
  readonly info: DbFileInfo
  readonly calendar: DbAppsCalendar
  readonly note: Note
  private waiting: Blob[] = []
  private writing: Promise<unknown> = Promise.resolve()

  private constructor(note: Note, draft: DbDraft) {
    const { number, createdAt, fileExt } = note
    this.note = note
    this.draft = draft
    this.calendar = (getCalendar(note.calendarUuid) ?? getMainCalendar())!
    this.info = new DbFileInfo(DbFileInfoSourceType.record, {
      ...inCalendar(this.calendar, note.storageMode),
      uuid: number,
      uniqueNumber: number,
      createdAt,
      fileExt,
      fileName: `record_${number}.${fileExt}`,
      fileType: DbFileInfoFileType.audio,
      isNeedAnalyze: true,
    })
  }

  static begin({ uuid: calendarUuid }: { uuid: number }, given: Pick<Note, 'fileExt' | 'storageMode'>) {
    const number = generateUniqueId2()
    const note = { ...given, number, createdAt: now(), calendarUuid, length: 0 }
    return new KeptRecording(note, draftNamed(names + number))
  }

  /** Those that the app's end cut off. */
  static left() {
    return draftsNamed(names).map((draft) => new KeptRecording(parseJson(draft.value) as Note, draft))
  }

  /** Neither saved nor removed yet. */
  get isLeft() {
    return draftsNamed(this.draft.name).length > 0
  }

  /** What can't be written waits for the next call. */
  append(pieces: readonly Blob[], length: number) {
    this.waiting.push(...pieces)
    this.note.length = length
    return (this.writing = this.writing.catch(() => {}).then(() => this.write()))
  }

  /** Describes the file as it is now, unless nothing was written. Whoever shows it ends the draft. */
  async toFileInfo() {
    const file = await readLocalFile(this.info)
    if (!file) return undefined
    Object.assign(this.info, { fileSize: file.size, millisecondsAudio: this.note.length })
    this.info.getNetworkUri({ forceGenerate: true })
    return this.info
  }

  async remove() {
    await this.writing.catch(() => {})
    await files.remove(this.info.getLocalPath())
    await this.draft.keep('')
  }

  /** While one window records, another that finds the recording waits. */
  alone(use: () => Promise<unknown>) {
    return navigator.locks.request(this.draft.name, use)
  }

  private async write() {
    const pieces = [...this.waiting]
    if (!pieces.length) return
    await this.draft.keep(writeJson(this.note))
    await files.append(this.info.getLocalPath(), new Blob(pieces))
    this.waiting = this.waiting.slice(pieces.length)
  }
}
