import { debugLog } from '#app/base/log.ts'
import { OnceRun } from '#app/base/debounce.ts'
import { eventBus } from '#app/base/events.ts'
import { PublishEvent } from '#app/data/app-events/publish-event.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { noteOf, saveNote } from '#app/data/file/photo-note.ts'
import { dropShots, pickGallery } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { confirmDiscard, tryToStore } from '#app/kit/save-change.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { publishPhotos } from './publish-photos.ts'

interface Reviewed {
  files: readonly DbFileInfo[]
  first: DbFileInfo
  isExpanded: boolean
}

/** Photos are looked through, put in order and described; what is published of them becomes one record. */
export class ImportGalleryPhotoReviewController extends BaseController<Reviewed> {
  files: readonly DbFileInfo[] = []
  currentFile?: DbFileInfo
  /** The description is being written. */
  isExpanded = false
  text = ''
  private isAdding = false
  private isSending = false
  /** As they were at first: the note is theirs. */
  private noted: readonly DbFileInfo[] = []
  private savedText = ''
  /** The words for shots of the album's camera, which can have no note. */
  private draft?: DbDraft
  private readonly keeping = new OnceRun()

  override onInit() {
    const { files, first, isExpanded } = this.argv
    const noted = files.filter(({ sourceType }) => sourceType === DbFileInfoSourceType.importAlbum)
    this.text = this.savedText = noteOf(noted)
    Object.assign(this, { files, noted, isExpanded, currentFile: first })
    if (!noted.length) this.draft = keepDraft(this, 'words for shots', () => this.text, (text) => (this.text = text))
    this.addEver(() => this.text, () => this.keeping.run(() => this.keepNote(), { blockDuration: 1000 }))
    this.eventListen(PublishEvent, () => this.popAndBack())
  }

  override onClose() {
    void this.keepNote()
  }

  onDeleteImage(file: DbFileInfo) {
    const index = this.files.indexOf(file)
    this.files = this.files.filter((other) => other !== file)
    if (this.currentFile === file) this.currentFile = this.files[Math.min(index, this.files.length - 1)]
    if (file.isFromCamera) void dropAll([file])
  }

  onReorder(from: number, to: number) {
    const files = this.files.toSpliced(from, 1)
    this.files = files.toSpliced(to, 0, this.files[from]!)
  }

  async onAddImage() {
    if (this.isAdding) return
    this.isAdding = true
    await tryToStore(async () => {
      const added = await pickGallery(this, DbFileInfoSourceType.record, { selectedFiles: this.files })
      this.files = [...this.files, ...(added ?? [])]
      this.currentFile ??= this.files[0]
    }, '照片添加失败，请重试')
    this.isAdding = false
  }

  /** After a failure all is as it was, and the user knows why. */
  async onSend() {
    if (!this.files.length || this.isSending) return
    this.isSending = true
    await atWork(() => this.publish()).catch((error) => debugLog('Photos were not published', { error, tag: 'album' }))
    this.isSending = false
  }

  /** Back leads from the description to the photos first. What the album's camera has taken lies nowhere else. */
  async mayLeave() {
    if (this.isSending) return false
    if (this.isExpanded) return (this.isExpanded = false)
    const shots = this.files.filter(({ isFromCamera }) => isFromCamera)
    if (!shots.length) return true
    const isSure = await confirmDiscard('放弃照片', '照片还没有发布，离开后就找不回来了')
    if (isSure) await Promise.all([dropAll(shots), this.draft?.keep('')])
    return isSure
  }

  private async publish() {
    await this.keepNote()
    const missing = await publishPhotos(this.files, this.text.trim(), this.currentCalendar, this.draft)
    await dropShots(namesOfShots(this.files))
    if (missing) snackbar('提示', `${missing} 张照片已不在手机相册里，其余的已发布`)
    eventBus.fire(new PublishEvent())
  }

  /** Only for the user himself; photos that are no part of the phone's library have none. */
  private async keepNote() {
    const { text, savedText } = this
    if (text === savedText || !this.noted.length) return
    this.savedText = text
    if (!(await tryToStore(() => saveNote(this.noted, text), '描述没有保存成功，请重试'))) this.savedText = savedText
  }
}

const namesOfShots = (files: readonly DbFileInfo[]) => files.filter(({ isFromCamera }) => isFromCamera).map(({ fileName }) => fileName)

async function dropAll(shots: readonly DbFileInfo[]) {
  await Promise.all(shots.map(deleteFile))
  await dropShots(namesOfShots(shots))
}
