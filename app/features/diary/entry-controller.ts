import { OnceRun } from '#app/base/debounce.ts'
import { writeJson } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { dayEnd, dayStart, type Day } from '#app/base/time.ts'
import { getAppFormName } from '#app/data/apps/db-apps.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'
import { modeOfEdited } from '#app/data/record/storage-mode.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { SharedText } from '#app/kit/document/shared-text.ts'
import { AddedPhotos } from '#app/kit/fields/added-photos.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { inTurn } from './in-turn.ts'
import { writtenIn } from './written-in.ts'

const pause = { blockDuration: 10_000 }
/** A new entry is there at once: whoever else begins the same day meanwhile begins another one. */
const firstPause = { blockDuration: 1000 }

/** What one day's page of a diary says, from its loading to its last save, which may come after the page is closed. */
export class EntryController extends BaseController {
  record?: DbMenstruation
  readonly day: Day
  readonly photos = new AddedPhotos()
  private readonly text = new SharedText({ isOpen: true })
  private isStoring = false
  private draft!: DbDraft
  private readonly topic: DbTags
  private readonly userId = getUserId()
  private readonly saving = new OnceRun()

  constructor(topic: DbTags, day: Day, record?: DbMenstruation) {
    super()
    this.topic = topic
    this.day = day
    this.record = record
  }

  override onInit() {
    this.addEver(() => this.editor.document, () => this.saving.run(() => void this.save(), this.record ? pause : firstPause))
    this.addEver(() => this.record?.dataString, () => this.hear())
    this.draft = keepDraft(this, () => this.draftName, () => this.text.edit, (edit) => this.text.goOn(edit))
    this.own(lifecycle.onChange((state) => void (state !== 'resumed' && this.save())))
    this.hear()
    return inTurn(() => this.find())
  }

  override onClose() {
    void this.end()
  }

  /** What is added is as private as the rest. */
  get storageMode() {
    return modeOfEdited(this.record, this.currentCalendar.getStorageModel())
  }

  get editor() {
    return this.text.editor
  }

  /** A day may have several entries: what is half-written belongs to this one, from the moment it is there. */
  private get draftName() {
    const { topic, day, currentCalendar, record } = this
    return ['diary', currentCalendar.uuid, topic.uuid, day, ...(record ? [record.uuid] : [])].join(' ')
  }

  /** Stores what is written, if anything is new. Answers whether all is stored; if not, the user is told. */
  save() {
    return inTurn(() => this.store())
  }

  /** The record stays, with nothing in it. Answers whether there was one. */
  async empty() {
    const { document } = this.editor
    this.editor.document = []
    const isStored = await inTurn(() => this.store({ text: '' }))
    if (!isStored) this.editor.document = document
    return isStored && this.record !== undefined
  }

  /** Photos that were taken out again are gone with the page; what isn't stored yet keeps its own. */
  private async end() {
    await this.save()
    for (const photo of this.photos.all) await deleteFile(photo)
  }

  /** Of two entries that were begun apart the earlier one is the day's. */
  private async find() {
    const range = { startDate: dayStart(this.day), endDate: dayEnd(this.day) }
    const entries = MenstruationServices.buildQuery(this.topic, this.currentCalendar, range).sort('createdAt', 'uuid')
    this.take(await entries.first())
    // Somebody else may begin it while this page is still empty.
    if (!this.isClosed) this.own(entries.live(([first]) => this.take(first)))
  }

  private take(record: DbMenstruation | undefined) {
    this.record ??= record
    this.hear()
  }

  private hear() {
    const { record, isStoring } = this
    if (record && !isStoring) this.text.hear(writtenIn(record))
  }

  private async store({ text }: { text?: string } = {}) {
    const { document, isEmpty } = this.editor
    if (!this.text.edit || (!this.record && isEmpty)) return true
    const written = this.record ? this.text.joinedWith(writtenIn(this.record)) : document
    const record = this.record ?? this.begin()
    this.isStoring = true
    const isStored = await saveChange(record, () => this.write(record, text ?? writeJson(written)), { drafts: [this.draft] })
    if (isStored) {
      this.text.agreed = document
      this.record = record
    }
    this.isStoring = false
    this.hear()
    return isStored
  }

  /** Whoever began it is its author, even if he has logged out by now. */
  private begin() {
    const record = MenstruationServices.newMenstruation(getAppFormName('calendar_journal')!, this.currentCalendar)
    return Object.assign(record, { date: dayStart(this.day), userId: this.userId })
  }

  private write(record: DbMenstruation, diary: string) {
    const { topic } = this
    record.addThemesForTag([topic])
    record.setPageParentTag(topic)
    record.setContext(Object.assign(new DuskLeafDiaryOpenaiResult(), record.findContext(DuskLeafDiaryOpenaiResult), { diary }))
    // New words bring back what somebody else has deleted.
    record.isDelete = false
  }
}
