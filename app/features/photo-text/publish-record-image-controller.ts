/*
 * Holds the text, pictures, audio and look that somebody is working on, and either publishes them
 * as a new record or writes the changes into an existing one. `before` is what the writer began
 * with and `page` a snapshot of the present state; their difference decides whether there is a
 * draft and what goes into a record. Added photos are tracked apart, with a draft of their own, so
 * that their files can be let go on saving and deleted on discarding. `onInit` brings back the
 * written page, and `onReady` then matches its pictures with the tracked files.
 */
import { toHex, type Color } from '#app/base/colors.ts'
import { debugLog } from '#app/base/log.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { AttachFile } from '#app/data/file/attach-file.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { waitingFiles } from '#app/data/file/waiting-files.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceContextAttribute } from '#app/data/menstruation/voice-context-attribute.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { modeOfEdited } from '#app/data/record/storage-mode.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { saveEdit } from '#app/features/records/index.ts'
import { showPublishRecordVoice } from '#app/features/voice-note/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { AddedPhotos } from '#app/kit/fields/added-photos.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { groundIndex, pageGround } from '#app/kit/theme/page-colors.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { askForFonts, loadFont } from '#app/services/fonts/fonts.ts'
import type { FontsItems } from '#app/services/fonts/messages.ts'
import { pickImage } from '#app/services/photos/take-photo.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { isSame } from '#app/store/merge.ts'
import { pageOf, writePage, type WrittenPage } from './written-page.ts'

/** What isn't stored yet, and what its writer began with. */
interface Edit {
  before: WrittenPage
  page: WrittenPage
}

/** A page with pictures, a voice note and a look of its own, until it is a record. */
export class PublishRecordImageController extends BaseController<DbMenstruation | undefined, void> {
  text = ''
  look = new VoiceContextAttribute()
  attachments: readonly AttachFile[] = []
  audioPath = ''
  isSaving = false
  /**
   * Comes from the record, or from the draft if there is one, so that changes are measured from
   * where the writing began and not from what the record says by now.
   */
  private before!: WrittenPage
  private readonly photos = new AddedPhotos()
  private draft!: DbDraft
  /** The ground that was chosen last; it counts on when the format is cleared. */
  private ground = -1
  /** The font that was tapped last: another one may arrive later. */
  private wantedFont = ''

  override onInit() {
    const { event } = this
    // A record with the uuid 12 has the draft `page 12`; new pages of calendar 7 share `page new
    // 7`.
    const name = event ? `${event.uuid}` : `new ${this.currentCalendar.uuid}`
    // Has to come before `keepDraft`: a draft that is found replaces both `before` and what is
    // shown.
    this.before = pageOf(event)
    this.show(this.before)
    this.draft = keepDraft(this, `page ${name}`, () => this.edit, (edit) => this.goOn(edit))
    this.photos.keep(this, `page photos ${name}`)
    const socket = WebSocketController.businessInstance
    const ask = () => socket.isConnected && askForFonts()
    this.addEver(() => socket.isConnected, ask)
    void ask()
  }

  override async onReady() {
    const awaited = await this.photos.findAwaited()
    // Pictures that are on the page get their files first; what was still awaited is appended
    // behind them.
    this.joinPhotos()
    if (awaited.length) await this.addAssets(awaited)
  }

  /** The record that is written anew. */
  get event() {
    return this.argv
  }

  get page(): WrittenPage {
    const { text: say, look, audioPath } = this
    return { say, look, audioPath, images: this.attachments.map((one) => one.getNetworkUri()) }
  }

  /** The page stays until everything on it is stored. */
  async onSave() {
    // A second tap during a save must not store the page twice.
    if (this.isSaving) return
    this.isSaving = true
    const isStored = await (this.event ? this.change(this.event) : this.publish())
    this.isSaving = false
    if (!isStored) return
    this.photos.release(this.photos.all)
    this.popAndBack()
    // An old picture without a `file` was only taken off the page by `onRemoveFile`. Whether the
    // waiting files of the first state can go is settled here, once the change is stored.
    const { images, audioPath } = this.before
    await this.forget(await waitingFiles([...images, audioPath]))
  }

  /** Leaves without a trace of what was written. */
  async onDiscard() {
    // Both lists are taken before the photos are released, as their files are deleted at the very
    // end.
    const added = this.photos.all
    const recording = await waitingFiles([this.audioPath])
    this.photos.release(added)
    this.popAndBack()
    // The drafts are emptied before the files go, so that no draft names a deleted file if the app
    // ends in between.
    await Promise.all([this.draft.keep(''), this.photos.draft.save()])
    await this.forget([...added, ...recording])
  }

  addImage() {
    return this.onAddVideo(AssetKinds.image)
  }

  onAddVideo(kinds: number = AssetKinds.video) {
    return tryToAdd(async () => {
      const chosen = await pickTessalyAssets({ maxAssets: 50, kinds })
      if (chosen?.length) await this.addAssets(chosen)
    })
  }

  onAddCamera() {
    return tryToAdd(async () => {
      const photo = await pickImage(this.ownCalendar, DbFileInfoSourceType.record)
      if (!photo) return
      // The photo is tracked before it is shown, so that `joinPhotos` can find it after a restart
      // even if the page's own draft doesn't name it yet.
      await this.photos.add(Object.assign(photo, { storageMode: this.storageMode }))
      this.attach([photo])
    })
  }

  /** The file goes with the last picture of it. */
  async onRemoveFile(removed: AttachFile) {
    const { file } = removed
    // Compares the attachments and not their files, so that only one of two equal pictures goes.
    this.attachments = this.attachments.filter((one) => one !== removed)
    if (!file || this.attachments.some((one) => one.file === file)) return
    // Stored before the file is deleted, or a draft could bring back a picture whose file is gone.
    await this.draft.save()
    await this.photos.delete(file)
  }

  moveFile(from: number, to: number) {
    // `to` counts in the list without the moved picture: moving 0 to 2 in a, b, c leaves b, c and
    // then gives b, c, a. `from` must be the index of an existing picture.
    const others = this.attachments.toSpliced(from, 1)
    this.attachments = others.toSpliced(to, 0, this.attachments[from]!)
  }

  onAddAudio() {
    return tryToAdd(async () => {
      const result = await showPublishRecordVoice(this, { storageMode: this.storageMode })
      if (result) await this.setAudio(result.fileInfo.getNetworkUri())
    })
  }

  onDeleteAudio() {
    return this.setAudio('')
  }

  /** Gets the font first, if it isn't here. */
  async onSelectorFont(font: FontsItems) {
    this.wantedFont = font.code
    try {
      await loadFont(font)
      if (this.wantedFont === font.code) this.setLook({ fontName: font.code })
    } catch {
      snackbar('提示', '字体下载失败，请检查网络后重试')
    }
  }

  onSetFontColor(color: Color) {
    // The look keeps colours with the prefix `0x`: `#FFAA00` would become `0xffaa00`.
    this.setLook({ color: toHex(color).toLowerCase().replace('#', '0x') })
  }

  onSetFontSize(fontSize: number) {
    this.setLook({ fontSize })
  }

  onSetFontBold(fontWeight: number) {
    this.setLook({ fontWeight: Math.trunc(fontWeight) })
  }

  onClearFontFormat() {
    // A font that is still loading no longer matches this and isn't set after the clearing.
    this.wantedFont = ''
    // The background goes as well, since the whole look is replaced. `ground` stays: if it was 2,
    // the next toggle asks for colour 3.
    this.look = VoiceContextAttribute.of({ fontName: '' })
  }

  /** The next of the pastel colours, and after the last one none. */
  toggleBackgroundColor(isDark: boolean) {
    // From -1 the first toggle asks for colour 0. When there is no further colour, `ground` falls
    // back to -1 and the round begins again.
    const backgroundColor = pageGround(this.ground + 1, isDark)
    this.ground = backgroundColor ? this.ground + 1 : -1
    this.setLook({ backgroundColor })
  }

  /**
   * A record may belong to another calendar than the current one, and its new photos go where it
   * is. The current one serves new pages and records whose calendar isn't found.
   */
  private get ownCalendar() {
    return (this.event && getCalendar(this.event.calendarUuid)) ?? this.currentCalendar
  }

  /** What is added is as private as the rest. */
  private get storageMode() {
    return modeOfEdited(this.event, this.ownCalendar.getStorageModel())
  }

  /** Nothing while all is as it was. */
  get edit(): Edit | undefined {
    // `before` goes into the draft, too: after a restart the record may have changed, and only the
    // state at the beginning tells what the writer did himself.
    const { before, page } = this
    return isSame(before, page) ? undefined : { before, page }
  }

  private show({ say, look, images, audioPath }: WrittenPage) {
    this.text = say
    this.look = VoiceContextAttribute.of(look)
    this.ground = groundIndex(look.backgroundColor)
    this.attachments = images.map((address) => new AttachFile(address))
    this.audioPath = audioPath
  }

  /** The app ended in the middle of it. */
  private goOn({ before, page }: Edit) {
    // Makes the look from the draft a `VoiceContextAttribute` again; `show` does the same for the
    // page's look.
    this.before = { ...before, look: VoiceContextAttribute.of(before.look) }
    this.show(page)
  }

  /** The files that were added before the app ended come back by themselves. */
  private joinPhotos() {
    const { all } = this.photos
    // Restored pictures are known by their addresses alone. Say the draft shows a, b and c, the
    // page began with a, and b and d are tracked: b gets its file back, a stays as an old picture,
    // c has neither file nor past and is dropped, and d is appended, which gives a, b, d.
    const found = this.attachments.map((one) => {
      const file = all.find((photo) => photo.getNetworkUri() === one.getNetworkUri())
      return file ? new AttachFile(file) : one
    })
    this.attachments = found.filter((one) => one.file ?? this.before.images.includes(one.getNetworkUri()))
    this.attach(all.filter((photo) => !found.some(({ file }) => file === photo)))
  }

  private attach(files: readonly DbFileInfo[]) {
    this.attachments = [...this.attachments, ...files.map((file) => new AttachFile(file))]
  }

  private setLook(change: Partial<VoiceContextAttribute>) {
    // Makes a new look and leaves the old one as it is, so a snapshot from `page` that a running
    // save holds keeps its values.
    this.look = VoiceContextAttribute.of({ ...this.look, ...change })
  }

  private async setAudio(address: string) {
    const earlier = this.audioPath
    this.audioPath = address
    // The draft has to name the new address before the earlier recording may be deleted.
    await this.draft.save()
    await this.forget(await waitingFiles([earlier]))
  }

  /** Those that a record shows stay. */
  private async forget(files: readonly DbFileInfo[]) {
    for (const file of files) await deleteFile(file)
  }

  private async addAssets(assets: readonly PhotoAsset[]) {
    try {
      await atWork(() => this.photos.addAssets(assets, this.ownCalendar, this.storageMode))
    } finally {
      // Also runs when adding has failed: if only a and b of a, b and c were tracked, these two
      // are shown and the error still reaches the caller. A photo that is chosen again gives a
      // second attachment with the same file.
      this.attach(assets.flatMap(({ id }) => this.photos.all.find(({ photoId }) => photoId === id) ?? []))
    }
  }

  private async publish() {
    const { say, look, images, audioPath } = this.page
    const recordContext = VoiceRecordContext.of({ say: say.trim(), images: [...images], audioPath })
    const drafts = [this.draft, this.photos.draft]
    try {
      // Emptiness isn't checked here: whatever is thrown, the answer is false and the page stays
      // open with all that was written.
      await MenstruationServices.webSocketSendRecordContext(this.currentCalendar, {
        recordContext,
        look: look.isEmpty() ? undefined : look,
        drafts,
      })
      return true
    } catch (error) {
      debugLog('A page was not published', { error, tag: 'photo-text' })
      return false
    }
  }

  private async change(event: DbMenstruation) {
    const { before, page } = this
    // Pictures alone don't suffice for a changed record; it needs words or a recording. Spaces
    // don't count as words.
    if (!page.say.trim() && !page.audioPath) {
      snackbar('错误', '你发布的内容不能为空')
      return false
    }
    const write = () => {
      writePage(event, before, page)
      // Words that were written for a record bring it back when somebody else has deleted it.
      event.isDelete = false
    }
    // An unchanged page counts as stored without a save, so it simply closes, and `write` doesn't
    // bring back a record that was deleted meanwhile.
    return isSame(before, page) || saveEdit(event, write, () => event.editorSave({ drafts: [this.draft, this.photos.draft] }))
  }
}
