/*
 * Edits a child's name for whoever opens the page: the starting name and the way to store it both
 * come in through `argv`, and the draft is passed along.
 */
import type { DbDraft } from '#app/store/db-drafts.ts'
import { NameController } from './name-controller.ts'

export interface ChangeCalendarnameParams {
  name: string
  save(name: string, draft: DbDraft): Promise<boolean>
}

export class ChangeCalendarnameController extends NameController<ChangeCalendarnameParams> {
  readonly title = '修改宝宝小名'
  readonly label = '宝宝小名'
  readonly hint = '请输入宝宝小名'

  override onInit() {
    this.begin(this.argv.name)
  }

  protected store(name: string) {
    return this.argv.save(name, this.draft)
  }
}
