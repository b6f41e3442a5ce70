import '#app/data/collections.ts'
import '#app/data/document/join-documents.ts'
import { clock } from '#app/base/clock.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { eventBus } from '#app/base/events.ts'
import type { JsonMap } from '#app/base/json.ts'
import { lastAgreed } from '#app/data/record/join-versions.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbApps, getApp } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar, getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarUserIndexs, dbCreateAppCalendar } from '#app/data/calendar/db-calendar-user-index.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { loadFile } from '#app/data/file/local-copy.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { addPhotos, arrangePhotos } from '#app/data/menstruation/record-photos.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { openSync } from '#app/link/sync/open-sync.ts'
import { setSyncWorker, type SyncWorker } from '#app/link/sync/sync-worker.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { chosenIn, formRecordsOfDays } from '#app/services/records/day-view.ts'
import { openRecordServices } from '#app/services/records/open-record-services.ts'
import { saveChoice } from '#app/services/records/save-choice.ts'
import { rewriteText } from '#app/services/records/write-text.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { openStorePort } from '#app/store/open.ts'
import type { RowType } from '#app/store/schema.ts'
import { isSaid, read, withLine, withWord, write, writeLine, type Field } from './contents.ts'
import { enterWorld, type Surroundings } from './thread.ts'

interface Start {
  session: JsonMap
  database: MessagePort
  makeWorker(): SyncWorker
}

/** What a user does with a row after having opened it. */
export interface Edit {
  word?: string
  field?: Field
  isDelete?: boolean
  /** Milliseconds until it is saved. */
  typing: number
}

/** The type of all published records. */
const publishedType = 85

/** A type of which one ticks several on a day. */
const ticked = 'medicine'
const day = '2024-03-05'

const rowsOf = (table: string) => collectionNamed(table) as unknown as Collection<SyncDbInterface, 'uuid'>

/** Pages lie open and keep what they show. */
const shown = new Set<SyncDbInterface>()

/** The app's page without its views. */
export async function startPage(surroundings: Surroundings, { session, database, makeWorker }: Start) {
  enterWorld(surroundings)
  setSyncWorker(makeWorker)
  await openStorePort(database, 'main')
  const user = UserSession.instance
  user.fromJson(session)
  eventBus.on(WebSocketStatusChange, () => {
    user.set({ networkStatus: WebSocketController.businessInstance.isConnected })
  })
  await openMirrors()
  if (!getApp(publishedType)) await DbApps.of({ id: publishedType, formName: 'voice_record' }).save()
  await openRecordServices()
  openSync()
  WebSocketController.businessInstance.follow()
  return page
}

const page = {
  setOnline: (isOnline: boolean) => connectivity.set(isOnline),

  /** Whoever was logged in is logged out before. */
  async logIn(session: JsonMap) {
    UserSession.instance.set({ sessionId: undefined, userInfo: undefined, userId: 0 })
    eventBus.fire(new EventLogout())
    // Nobody logs in within the same moment: the sync worker of the one before has ended by then.
    await Promise.resolve()
    UserSession.instance.fromJson(session)
    eventBus.fire(new EventLogin())
  },

  /** A calendar that only this phone knows as yet; answers with its uuid. */
  async createCalendar(word: string) {
    const calendar = new DbAppsCalendar()
    write(calendar, word)
    shown.add(calendar)
    await dbCreateAppCalendar(calendar)
    return calendar.uuid
  },

  /** The owner ends a member's place in the calendar. */
  async removeMember(calendarUuid: number, userId: number) {
    const member = await dbCalendarUserIndexs.where({ calendarUuid, userId, isDelete: false }).first()
    if (!member) return
    member.isDelete = true
    await member.save()
  },

  /** Nobody can write in a calendar that was made on another phone and hasn't come to this one. */
  async create(table: string, json: JsonMap, word: string) {
    const isNew = json.calendar_id === 0
    if (isNew && !getCalendar(Number(json.calendar_uuid))) return
    const type = collectionNamed(table).type as RowType<SyncDbInterface>
    const row = type.fromJson!({ ...new type().toJson(), ...json })
    write(row, word)
    shown.add(row)
    await row.save()
  },

  /** How the calendar's new entries are kept from now on; false while it isn't here. */
  async keep(calendarUuid: number, mode: StorageMode) {
    const calendar = getCalendar(calendarUuid)
    calendar?.setStorageModel(mode)
    await calendar?.save()
    return Boolean(calendar)
  },

  /** Has the assistant read it, with a photo and a recording of the same words; answers with the record's uuid. */
  async publish(calendarUuid: number, say: string, { hasFiles = false } = {}) {
    const calendar = getCalendar(calendarUuid)
    if (!calendar) return undefined
    const [photo, recording] = hasFiles ? [await keepFile(calendar, `${say}.jpg`), await keepFile(calendar, `${say}.wav`)] : []
    const recordContext = VoiceRecordContext.of({ say, images: photo ? [photo] : [], audioPath: recording ?? '' })
    const record = await MenstruationServices.webSocketSendRecordContext(calendar, { recordContext })
    shown.add(record)
    return record.uuid
  },

  /** As an editor does: it shows at once what others write meanwhile. */
  async writeLine(table: string, uuid: number, line: string, { isFirst, typing }: { isFirst: boolean; typing: number }) {
    const row = await rowsOf(table).where({ uuid }).first()
    if (!row) return
    shown.add(row)
    if (isSaid(row)) return rewrite(row, typing, (say) => withLine(say, line, isFirst))
    writeLine(row, line, isFirst)
    await clock.sleep(typing)
    await row.save()
  },

  /** What is changed of a published record stays in the editor until it is saved; other pages change the row at once. */
  async edit(table: string, uuid: number, { word, field = 'word', isDelete, typing }: Edit) {
    const row = await rowsOf(table).where({ uuid }).first()
    if (!row) return
    shown.add(row)
    const isPublished = isSaid(row)
    if (isPublished && word && field === 'word') return rewrite(row, typing, (say) => withWord(say, word))
    if (isPublished) await clock.sleep(typing)
    if (word !== undefined) write(row, word, field)
    if (isDelete !== undefined) row.isDelete = isDelete
    if (!isPublished) await clock.sleep(typing)
    if (isPublished && isDelete) await row.delete()
    else await row.save()
  },

  /** Puts a photo into a published record, or takes its first one out. */
  async changePhotos(uuid: number, photo?: string) {
    const record = await dbMenstruations.where({ uuid }).first()
    if (!record?.isVoiceRecord()) return
    shown.add(record)
    const { images } = record.voiceRecordContext
    if (photo) addPhotos(record, [photo])
    else arrangePhotos(record, images, images.slice(1))
    await record.save({ yields: true })
  },

  async addNote(uuid: number, text: string) {
    const record = await dbMenstruations.where({ uuid }).first()
    if (!record?.isVoiceRecord() || !getCalendar(record.calendarUuid)) return
    shown.add(await MenstruationServices.websocketSendCommentContext(text, record))
  },

  /** Ticks something in the day's list, or takes it back; answers whether that is stored. */
  async tick(calendarUuid: number, item: string, isTicked: boolean) {
    const [calendar, before] = [getCalendar(calendarUuid), await ticksIn(calendarUuid)]
    if (!calendar || before.includes(item) === isTicked) return false
    const chosen = isTicked ? [...before, item] : before.filter((it) => it !== item)
    await saveChoice(DbApps.of({ formName: ticked }), calendar, day, chosen, before)
    return true
  },

  ticksIn,

  /** Whether this phone knows that the server has had it. */
  async isTickAnswered(calendarUuid: number, item: string) {
    const lists = await listsIn(calendarUuid)
    return tickedIn(lists.map(lastAgreed)).includes(item)
  },

  show: async (table: string) => (await rowsOf(table).where().find()).map(read),
}

/** The editor opens with what the record says now. */
async function rewrite(record: DbMenstruation, typing: number, change: (say: string) => string) {
  const before = record.say
  await clock.sleep(typing)
  rewriteText(record, before, change(before))
  await record.editorSave()
}

async function ticksIn(calendarUuid: number) {
  return tickedIn(await listsIn(calendarUuid))
}

/** Several people may have begun the day's list apart. */
const listsIn = (uuid: number) => formRecordsOfDays({ uuid }, day, day, [ticked]).sort('updatedAt', 'uuid').find()

const tickedIn = (lists: DbMenstruation[]) => (chosenIn(lists.map(({ data }) => data), ticked) ?? []) as string[]

async function keepFile(calendar: DbAppsCalendar, name: string) {
  const info = new DbFileInfo('record', inCalendar(calendar))
  await loadFile(info, new File(['file'], name))
  await info.save()
  return info.getNetworkUri()
}

export type Page = typeof page
