import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/** Edits one name. Whoever goes back leaves it as it was. */
export abstract class NameController<Argv = unknown> extends BaseController<Argv> {
  abstract readonly title: string
  abstract readonly label: string
  abstract readonly hint: string
  name = ''
  private before = ''
  protected draft!: DbDraft

  /** Answers whether it was stored, together with the end of the draft. */
  protected abstract store(name: string): Promise<boolean>

  protected begin(name: string) {
    this.name = this.before = name
    this.draft = keepDraft(this, `${this.title} ${this.currentCalendar.uuid}`, () => this.name, (name) => (this.name = name))
  }

  /** A name that wasn't changed here may have been changed elsewhere. */
  async onSave() {
    const name = this.name.trim()
    if (name && (name === this.before || (await this.store(name)))) this.popAndBack()
  }

  override onClose() {
    if (this.draft.value) void this.draft.keep('')
  }
}
