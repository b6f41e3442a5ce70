/*
 * Moves names between a record's chosen keywords and the suggested ones. Suggestions come from
 * related records after opening; toggling changes just the two lists, and saving merges the choice
 * into the record.
 */
import { toTagName } from '#app/base/hash-tags.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { askForText } from '#app/kit/dialog/dialog.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { joinValues } from '#app/store/merge.ts'

const without = (names: readonly string[], others: readonly string[]) => names.filter((name) => !others.includes(name))

/** The keywords of one record; they change with its save alone. */
export class EditorTagController extends BaseController<DbMenstruation> {
  chosen: readonly string[] = []
  /** Those of related records. */
  suggested: readonly string[] = []
  /**
   * The record's keywords at opening, which onSave needs as the base of its merge.
   */
  private agreed: readonly string[] = []

  override async onInit() {
    this.chosen = this.agreed = [...this.argv.keywords]
    const related = await MenstruationServices.buildRelatedQuery(this.argv).values('keywords')
    // Both lists are read after the await, so a toggle made meanwhile counts and no chosen name is
    // suggested.
    this.suggested = without([...new Set([...this.suggested, ...related.flat()])], this.chosen)
  }

  /** A keyword is in one of the lists. */
  onToggleTag(name: string) {
    const isChosen = this.chosen.includes(name)
    // Taken out of both lists first, then put at the end of the other one.
    const [chosen, suggested] = [this.chosen, this.suggested].map((names) => without(names, [name])) as [string[], string[]]
    this.chosen = isChosen ? chosen : [...chosen, name]
    this.suggested = isChosen ? [...suggested, name] : suggested
  }

  async onAddTag() {
    const name = toTagName((await askForText('新增标签', { hint: '请输入新的标签' })) ?? '')
    if (name) this.add(name)
  }

  add(name: string) {
    if (!this.chosen.includes(name)) this.onToggleTag(name)
  }

  /** What others have added or taken off meanwhile stands, too. */
  async onSave() {
    const { argv: record, agreed, chosen } = this
    // With 风筝 at opening, 江边 chosen instead and 外婆 added by others, the record gets 外婆 and 江边.
    const write = () => (record.keywords = joinValues({ known: [agreed], ours: [...chosen], theirs: record.keywords }) as string[])
    if (await saveChange(record, write)) this.popAndBack()
  }
}
