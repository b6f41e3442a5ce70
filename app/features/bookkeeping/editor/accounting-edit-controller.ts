import { now } from '#app/base/time.ts'
import { joinValues } from '#app/data/document/join-documents.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { changesOf } from '#app/kit/fields/changes-of.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { isExpense, remarkOf } from '../entry.ts'
import { toYuan } from '../yuan.ts'
import { correctEntry, type EntryValues } from './correct-entry.ts'

/** Corrects one entry of the account book. */
export class AccountingEditController extends BaseController<DbMenstruation> {
  /** What the user has changed so far. */
  changes: Partial<EntryValues> = {}
  /** The entry as it stood before that. */
  private before!: EntryValues
  private draft!: DbDraft

  override onInit() {
    this.before = this.stored
    const read = () => ({ ...this.changes, before: this.before })
    const restore = ({ before = this.before, ...changes }: Partial<ReturnType<typeof read>>) => Object.assign(this, { before, changes })
    this.draft = keepDraft(this, `entry ${this.argv.uuid}`, read, restore)
  }

  /** What the sheet shows: the entry as it is now, with the changes. */
  get values(): EntryValues {
    const values = { ...this.stored, ...this.changes }
    return { ...values, category: values.category || this.usualCategory(values.isExpense) }
  }

  private get stored(): EntryValues {
    const entry = this.argv
    return {
      isExpense: isExpense(entry),
      amount: entry.reservedNumberFields3 === undefined ? '0' : toYuan(entry.reservedNumberFields3),
      category: entry.theme[0] ?? '',
      subCategory: entry.classOf[0] ?? '',
      icon: entry.getIconString() ?? '',
      date: entry.date ?? now(),
      remark: remarkOf(entry),
    }
  }

  get categories() {
    const tags = TagServices.getCalendarInstance({ prev: this })
    const found = this.values.isExpense ? tags.getAccountingExpenseTags() : tags.getAccountingIncomeTags()
    return found.map(({ name }) => name)
  }

  change(changes: Partial<EntryValues>) {
    this.changes = { ...this.changes, ...changes }
  }

  /** The sign goes with the category, unless the user chose one. */
  changeCategory(category: string) {
    const { icon, category: before } = this.values
    const isChosen = icon && icon !== this.signOf(before)
    this.change(isChosen ? { category } : { category, icon: this.signOf(category) })
  }

  async save() {
    const entry = this.argv
    if (entry.isDelete) {
      snackbar('提示', '这条记账刚刚被删除了')
      return this.popAndBack()
    }
    if (await saveChange(entry, () => correctEntry(entry, this.corrections), { drafts: [this.draft] })) this.popAndBack()
  }

  /** Whoever closes the sheet has thought better of it. */
  override onClose() {
    if (this.draft.value) void this.draft.keep('')
  }

  /** What others have corrected since the sheet was opened stands. */
  private get corrections() {
    const { argv: entry, before, changes, stored } = this
    const corrections = changesOf(joinValues({ known: [before], ours: { ...before, ...changes }, theirs: stored }), stored)
    const { category } = this.values
    return entry.theme.length || !category ? corrections : { ...corrections, category }
  }

  private signOf(category: string) {
    return TagServices.getCalendarInstance({ prev: this }).getTag(category)?.getEmoji() ?? ''
  }

  /** Where an entry belongs that has no category yet. */
  private usualCategory(isExpense: boolean) {
    return TagServices.getCalendarInstance({ prev: this }).getTag(isExpense ? '其他支出' : '其他收入')?.name ?? ''
  }
}
