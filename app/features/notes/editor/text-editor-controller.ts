/*
 * Holds one note's words, title, files and recording while it is edited, and answers its opener
 * with them. `SharedText` keeps the stored words and the page's own edit apart, drafts keep what
 * isn't stored, and changes to the note from elsewhere are heard while the page is open. Media
 * become files first, then embeds in the document. `back` ends the recording, saves the draft,
 * joins the words and hands them on; storing them and emptying the drafts is up to the opener.
 */
import { writeJson, type JsonMap } from '#app/base/json.ts'
import type { Operation } from '#app/data/document/document.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { countWords } from '#app/data/menstruation/word-count.ts'
import { modeOfEdited } from '#app/data/record/storage-mode.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { PublishRecordVoiceController } from '#app/features/voice-note/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { SharedText, type TextEdit } from '#app/kit/document/shared-text.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { AddedPhotos } from '#app/kit/fields/added-photos.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { confirmLoss, tryToStore } from '#app/kit/save-change.ts'
import { camera } from '#app/platform/camera.ts'
import { chooseFiles } from '#app/platform/file-chooser.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { detour } from '#app/services/photos/detour.ts'
import { fileOfPhoto } from '#app/services/photos/take-photo.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { draftNames } from '../draft-names.ts'
import { TextEditorArguments } from '../text-editor-arguments.ts'
import { writtenIn } from '../written-in.ts'

/** What isn't stored yet, and what its writer began with. */
interface Edit {
  text?: TextEdit
  /**
   * `agreed` is the stored title that the change was made against. It goes into the draft too, so
   * that a restart doesn't lose what the title is compared with.
   */
  title?: { agreed: string; title: string }
}

const attachable = 'jpg png pdf doc docx xls xlsx ppt pptx mp4 mkv mp3 wav flv gif jpeg aac'
/**
 * Turns the names into the form a file input takes: "jpg png" becomes ".jpg,.png".
 */
const accept = attachable.replace(/\w+/g, '.$&').replaceAll(' ', ',')

/** One note, with whatever is put into it. Its opener stores what the page answers. */
export class TextEditorController extends BaseController<TextEditorArguments | JsonMap | undefined, TextEditorArguments> {
  isReading = true
  title = ''
  isStyleOpen = false
  /** While something is being recorded. */
  recording?: PublishRecordVoiceController
  /**
   * Stays in use when the page is opened without arguments: an empty page, for reading only.
   */
  given = TextEditorArguments.of({ title: '编辑', readOnly: true })
  /**
   * The stored title as this page last heard it. A title equal to it is no edit.
   */
  private agreedTitle = ''
  private readonly text = new SharedText()
  private readonly files = new AddedPhotos()
  private draft!: DbDraft

  override onInit() {
    const { argv } = this
    // Arguments made from JSON carry no `editItem`: such a page follows no note, and its draft
    // goes by the calendar.
    if (argv) this.given = argv instanceof TextEditorArguments ? argv : TextEditorArguments.fromJson(argv)
    const { editItem, readOnly, subTitle, value } = this.given
    // The stored words and title go in before the draft is kept below, since `goOn` lays an
    // unfinished edit over them.
    this.text.hear(trimDelta(value))
    this.agreedTitle = this.title = subTitle
    this.addEver(() => this.isReading, (isReading) => (this.editor.isReadOnly = isReading))
    // Set on both sides here, so that the editor is right at once, without waiting for the
    // watcher.
    this.isReading = this.editor.isReadOnly = readOnly
    const names = draftNames(this.currentCalendar, editItem)
    this.draft = keepDraft(this, names.words, () => this.edit, (edit) => this.goOn(edit))
    this.files.keep(this, names.files)
    if (editItem) this.addEver(() => [editItem.remark, editItem.title], () => this.hear())
  }

  /** Chosen in the phone's library, but not there yet when the app ended. */
  override async onReady() {
    const awaited = await this.files.findAwaited()
    if (awaited.length) await this.addAssets(awaited)
  }

  get editor() {
    return this.text.editor
  }

  get wordCount() {
    // U+FFFC is Unicode's object replacement character. It marks the place of an embed and is no
    // writing, so it is taken out before the count.
    return countWords(this.editor.text.replaceAll('\uFFFC', ''))
  }

  /** Hands on what is written. What is being recorded comes into it first. */
  async back() {
    // The page stays open when the recording couldn't be brought in, or when the draft can't be
    // saved and the user doesn't accept the loss.
    if (!(await this.stopRecord()) || !(await this.isKept())) return
    const { given, text, title, draft, files } = this
    // Read from the note again, as it may have changed since the page was opened. The edit made
    // here is joined with that; without one the stored document is handed back as it is, and the
    // opener can tell that nothing changed.
    const stored = given.editItem ? writtenIn(given.editItem) : given.value
    const value = text.edit ? trimDelta(text.joinedWith(trimDelta(stored))) : stored
    const attachFiles = files.all
    const drafts = [draft, files.draft]
    // What its opener stores from now on is no news for this page.
    this.close()
    // The answer is the very object that was given, filled in. `subTitle` is replaced only where
    // the page shows a title; elsewhere the one it came with stands.
    this.popAndBack(Object.assign(given, { value, attachFiles, drafts, ...(given.isShowEditorTitle && { subTitle: title.trim() }) }))
  }

  async onDelete() {
    const { draft, files, given } = this
    this.close()
    // Without an answer the opener has nothing to store.
    this.popAndBack()
    // The drafts are emptied before the note goes, otherwise the deleted words could come back
    // from them.
    await Promise.all([draft, files.draft].map((each) => each.keep('')))
    await given.onDelete?.()
    for (const file of files.all) await deleteFile(file)
  }

  async onDone() {
    // The page turns to reading only once the recording is in the note.
    if (await this.stopRecord()) Object.assign(this, { isReading: true, isStyleOpen: false })
  }

  insertPhoto() {
    return this.choose(AssetKinds.image, 50)
  }

  insertVideoGallery() {
    return this.choose(AssetKinds.video, 1)
  }

  insertCamera() {
    return tryToAdd(async () => this.addFiles([await detour(camera.takePhoto)]))
  }

  insertVideoCamera() {
    return tryToAdd(async () => this.addFiles([await detour(camera.takeFilm)]))
  }

  insertAttach() {
    // With `attachmentOf` even a chosen picture or film goes in as an attachment and isn't shown
    // as an image or video.
    return tryToAdd(async () => this.addFiles(await detour(() => chooseFiles({ accept, multiple: true })), attachmentOf))
  }

  async startRecord() {
    // One recording at a time: a second call while one is held does nothing.
    if (this.recording) return
    const recording = this.addAutoDisposeController(new PublishRecordVoiceController(), undefined, this.ofFile)
    this.recording = recording
    await recording.onRecord()
    // One that didn't start is given up at once, otherwise the field would stay taken and block
    // the next attempt.
    if (!recording.isStarted) this.endRecording()
  }

  /** Answers whether all that was recorded is in the note. */
  async stopRecord() {
    if (this.recording?.isStarted)
      await this.recording.finish(async (file) => {
        // Without a file there is nothing to put in, yet the recording is over all the same.
        if (file) {
          await this.files.add(file)
          this.insert([{ nimbra_audio: file.getNetworkUri() }])
        }
        // Comes last: if adding the file throws, `recording` is still set and isn't disposed of
        // along with words that never reached the note.
        this.endRecording()
      })
    else this.endRecording()
    return !this.recording
  }

  /** Whoever stores the note may fail: until then its draft holds the words. On a full phone they are given up knowingly. */
  private async isKept() {
    return (await tryToStore(() => this.draft.save())) || confirmLoss()
  }

  private endRecording() {
    // Disposes of the controller before the field lets go of it; without a recording this does
    // nothing.
    if (this.recording) this.disposeViewController(this.recording)
    this.recording = undefined
  }

  /** A private note's files are as private as it is. */
  private get ofFile() {
    const ofCalendar = this.currentCalendar.getStorageModel()
    const { editItem } = this.given
    // A note that exists decides by its own mode together with the calendar's, a new one takes the
    // calendar's.
    return { sourceType: DbFileInfoSourceType.note, storageMode: editItem ? modeOfEdited(editItem, ofCalendar) : ofCalendar }
  }

  private get edit(): Edit | undefined {
    const { agreedTitle: agreed, title, text } = this
    // Holds only the parts that were changed here. A title "A" turned into "B" gives { title: {
    // agreed: "A", title: "B" } }; with nothing changed the whole is undefined, so there is
    // nothing to keep.
    const edit = { ...(text.edit && { text: text.edit }), ...(title !== agreed && { title: { agreed, title } }) }
    return edit.text || edit.title ? edit : undefined
  }

  /** The app ended in the middle of it. */
  private goOn({ text, title }: Edit) {
    if (text) this.text.goOn(text)
    if (title) Object.assign(this, { agreedTitle: title.agreed, title: title.title })
    // The note may have changed while the app was closed, so the restored edit meets its present
    // state at once.
    this.hear()
  }

  /** A title that was changed here stays. */
  private hear() {
    const { editItem } = this.given
    if (!editItem) return
    this.text.hear(trimDelta(writtenIn(editItem)))
    const { title: theirs = '' } = editItem
    // With "A" agreed and "B" now stored, a title still at "A" becomes "B", while one changed here
    // to "C" stays "C".
    if (this.title === this.agreedTitle) this.title = theirs
    // Only after the comparison: set earlier, an untouched title would look like one that was
    // changed here.
    this.agreedTitle = theirs
  }

  private choose(kinds: number, maxAssets: number) {
    return tryToAdd(async () => {
      const chosen = await pickTessalyAssets({ kinds, maxAssets })
      if (chosen?.length) await this.addAssets(chosen)
    })
  }

  private async addAssets(assets: readonly PhotoAsset[]) {
    const { sourceType, storageMode } = this.ofFile
    await atWork(() => this.files.addAssets(assets, this.currentCalendar, storageMode, sourceType))
    // Goes by the order of choosing, and passes over an asset for which no file was added.
    const files = assets.flatMap(({ id }) => this.files.all.find(({ photoId }) => photoId === id) ?? [])
    this.insert(files.map(embedOf))
  }

  /** One that can't be added doesn't keep out the others. */
  private async addFiles(chosen: readonly (File | undefined)[], embed = embedOf) {
    const embeds: JsonMap[] = []
    await atWork(async () => {
      // One after the other, so that the embeds keep the order of choosing. An undefined entry is
      // passed over.
      for (const content of chosen) if (content) await tryToAdd(async () => embeds.push(embed(await this.addFile(content))))
    })
    this.insert(embeds)
  }

  private async addFile(content: File) {
    const file = await fileOfPhoto(content, this.currentCalendar, this.ofFile.sourceType)
    // Source and storage mode are set before the file is added, so that it isn't kept under
    // another mode first.
    await this.files.add(Object.assign(file, this.ofFile))
    return file
  }

  /** In their order and in one step, in place of what is selected. Each ends its line. */
  private insert(embeds: readonly JsonMap[]) {
    if (!embeds.length) return
    // At the very start a line break goes first, so that a line stands above the embed: one
    // picture gives break, picture, break.
    const before: Operation[] = this.editor.selection.start === 0 ? [{ insert: '\n' }] : []
    this.editor.insert([...before, ...embeds.flatMap((insert) => [{ insert }, { insert: '\n' }])])
  }
}

/** Blanks alone are an empty page. */
const trimDelta = (document: Operation[]) =>
  document.some(({ insert }) => typeof insert !== 'string' || insert.trim()) ? document : []

const embedOf = (file: DbFileInfo): JsonMap => ({ [file.isVideo() ? 'nimbra_video' : 'image']: file.getNetworkUri() })

/**
 * Carries the file's whole entry as JSON text, so that its name can be read from the document
 * alone.
 */
const attachmentOf = (file: DbFileInfo): JsonMap => ({ nimbra_attach: writeJson(file.toJson()) })
