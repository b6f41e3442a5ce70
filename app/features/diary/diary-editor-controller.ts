/*
 * Runs a diary page that shows one day at a time. Text, record and saving belong to an
 * EntryController, and picking another day puts a new one in its place. The page itself keeps
 * whether it is in writing and which bar stands below. Saving answers whether all is stored, and
 * the page ends its writing or changes the day only on a yes.
 */
import { dayOf, now, type Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm, showDialog } from '#app/kit/dialog/dialog.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { painted } from '#app/kit/frames.ts'
import { confirmLoss } from '#app/kit/save-change.ts'
import { AssetKinds } from '#app/platform/photo-library.ts'
import { currentDay } from '#app/services/records/day-pages.ts'
import DateDialog from './DateDialog.vue'
import { EntryController } from './entry-controller.ts'
import type { DiaryPage } from './index.ts'
import { PolishController } from './polish-controller.ts'

interface Opened extends DiaryPage {
  topic: DbTags
}

/** What stands below the page while it is written. */
type Bar = 'text' | 'format' | 'polish' | 'reply'

/** A diary that is open on one of its days. */
export class DiaryEditorController extends BaseController<Opened, void> {
  isWriting = true
  bar: Bar = 'text'
  entry!: EntryController

  override onInit() {
    // A given day comes before the record's own, and that before the timeline's. The default of
    // day reads record, so record has to stand before it.
    const { record, day = record ? dayOf(record.getDate()) : currentDay(), isReading = false } = this.argv
    this.isWriting = !isReading
    // Whoever changes the mode sets isWriting and nothing else; the editor and the bar follow from
    // here.
    this.addEver(() => this.isWriting, () => this.showMode())
    this.open(day, record)
  }

  get editor() {
    return this.entry.editor
  }

  get polish() {
    // Asked of the current entry and not kept in a field, so that another day doesn't meet the
    // request or reply of the one before.
    return this.entry.findController(PolishController, PolishController, () => new PolishController(this.entry))
  }

  /** In writing it is now, in reading the time of the last change. */
  get time() {
    const { record, day } = this.entry
    const date = record?.date ?? day
    return { day: dayOf(date), time: (!this.isWriting && record?.updatedAt) || now() }
  }

  /** The page stays as it is until everything is stored. */
  async onSave() {
    if (await this.entry.save()) this.isWriting = false
  }

  /** What can't be stored is given up knowingly, or not at all. */
  async mayLeave() {
    return (await this.entry.save()) || confirmLoss()
  }

  async onDeleteDiary() {
    if (!(await confirm('提示', '确定要删除当前日记吗？', { isDangerous: true }))) return
    // An entry that was never stored is emptied too, but the answer is then false and the page
    // stays open.
    if (await this.entry.empty()) this.popAndBack()
  }

  async onPickDay() {
    const { topic } = this.argv
    // Not awaited, so the dialog opens at once. The save below queues behind this one and decides
    // whether the day may change.
    void this.entry.save()
    const day = await showDialog(DateDialog, { prevController: this, props: { topic, calendar: this.currentCalendar, day: this.entry.day } })
    if (day && day !== this.entry.day && (await this.entry.save())) this.open(day)
  }

  /** All that were chosen, in their order, in one step that can be undone. */
  async onAddPhotos() {
    const { editor, entry: { photos, storageMode } } = this
    await tryToAdd(async () => {
      const assets = await pickTessalyAssets({ maxAssets: 50, kinds: AssetKinds.image })
      if (!assets?.length) return
      await atWork(() => photos.addAssets(assets, this.currentCalendar, storageMode))
      // Looks the files up by asset id to keep the order of choosing; an asset without a file is
      // left out.
      const files = assets.flatMap(({ id }) => photos.all.find(({ photoId }) => photoId === id) ?? [])
      editor.insert(files.flatMap((file) => [{ insert: { image: encodeURIComponent(file.getNetworkUri()) } }, { insert: '\n' }]))
      // Writing goes on behind them.
      await painted()
      editor.focus()
    })
  }

  onPolish() {
    this.bar = 'polish'
    // Has to come before selectText, which marks the paragraph only when isFull is false.
    this.polish.isFull = false
    this.polish.selectText()
  }

  onSendPolish() {
    // With nothing to wait for, the polish bar stays, so the writer can add words and try again.
    if (!this.polish.send()) return
    this.bar = 'reply'
    this.editor.blur()
  }

  onReplace() {
    this.polish.replace()
    this.bar = 'text'
    this.editor.focus()
  }

  private open(day: Day, record?: DbMenstruation) {
    if (this.entry) this.disposeViewController(this.entry)
    const entry = new EntryController(this.argv.topic, day, record)
    // The editor is reached through this.entry, so it has to be set before showMode. The new entry
    // brings an editor of its own, which doesn't know the page's mode yet.
    this.entry = this.addAutoDisposeController(entry)
    this.showMode()
  }

  private showMode() {
    this.editor.isReadOnly = !this.isWriting
    this.bar = 'text'
  }
}
