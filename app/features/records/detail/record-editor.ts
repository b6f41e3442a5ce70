import { shallowReactive } from 'vue'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getAllThemes } from '#app/data/tag/notes-pages.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { keepFindable, rewriteText } from '#app/services/records/write-text.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { saveEdit } from './save-edit.ts'

interface Written {
  say: string
  themes: readonly DbTags[]
}

interface Kept {
  say: string
  /** By their names. */
  themes: string[]
}

/** An edit that isn't stored yet. */
interface Edit extends Kept {
  /** What the writer began with; earlier versions of the app didn't keep it. */
  before?: Kept
}

const toKept = ({ say, themes }: Written): Kept => ({ say, themes: themes.map(({ name }) => name) })

const without = <T>(all: readonly T[], left: readonly T[]) => all.filter((one) => !left.includes(one))

const isSame = (one: Written, other: Written) =>
  one.say === other.say && !without(one.themes, other.themes).length && !without(other.themes, one.themes).length

const byName = (one: DbTags, other: DbTags) => (one.name < other.name ? -1 : 1)

/** A record's text and themes while somebody changes them. The record only gets them once he is done. */
export class RecordEditor {
  isContextEditing = false
  contextText = ''
  selectedThemes: readonly DbTags[] = []
  /** What can be chosen; the chosen ones came first when the editor was opened. */
  allThemes: readonly DbTags[] = []
  private readonly event: DbMenstruation
  private draft!: DbDraft
  /** What the writer began with. */
  private before: Written = { say: '', themes: [] }
  private isSaving = false

  constructor(event: DbMenstruation) {
    this.event = event
    return shallowReactive(this)
  }

  private get written(): Written {
    return { say: this.contextText.trim(), themes: this.selectedThemes }
  }

  /** Nothing as long as the record isn't changed. */
  get edit(): Edit | undefined {
    if (!this.isContextEditing || isSame(this.before, this.written)) return undefined
    return { ...toKept({ say: this.contextText, themes: this.selectedThemes }), before: toKept(this.before) }
  }

  /** An edit that the end of the app broke off goes on. */
  keep(owner: BaseController) {
    const read = () => (this.event.isDelete ? undefined : this.edit)
    this.draft = keepDraft(owner, `record ${this.event.uuid}`, read, (edit) => this.open(edit))
  }

  async open(edit?: Edit) {
    if (this.isContextEditing) return
    const { event } = this
    const tags = TagServices.getCalendarInstance({ uuid: event.calendarUuid })
    const read = ({ say, themes }: Kept): Written => ({ say, themes: tags.getTags(themes) })
    this.before = edit?.before ? read(edit.before) : { say: event.say.trim(), themes: event.getAllThemes() }
    this.contextText = edit?.say ?? event.say
    this.selectedThemes = edit ? read(edit).themes : this.before.themes
    this.isContextEditing = true
    await this.loadThemes()
  }

  toggleTheme(theme: DbTags) {
    const { selectedThemes } = this
    this.selectedThemes = selectedThemes.includes(theme) ? without(selectedThemes, [theme]) : [...selectedThemes, theme]
  }

  onCancelContextEditor() {
    this.isContextEditing = false
  }

  async onFinishContextEditing() {
    if (this.isSaving) return
    const { written, event } = this
    const { images, audioPath } = event.voiceRecordContext
    if (!written.say && !images.length && !audioPath) return snackbar('提示', '内容不能为空')
    this.isSaving = true
    const isStored = isSame(this.before, written) || (await this.store(written))
    this.isSaving = false
    if (!isStored) return
    this.before = written
    // What was typed in the meantime keeps the editor open.
    this.isContextEditing = !isSame(written, this.written)
  }

  private store(written: Written) {
    const { event, draft } = this
    return saveEdit(event, () => this.write(written), () => event.editorSave({ drafts: [draft] }))
  }

  /** Only what the writer has changed: the rest may have become newer since he began. */
  private write({ say, themes }: Written) {
    const { event, before } = this
    const [added, removed] = [without(themes, before.themes), without(before.themes, themes)]
    keepFindable(event, () => {
      if (say !== before.say) rewriteText(event, before.say, say)
      if (added.length || removed.length)
        event.setThemesForTag([...new Set([...without(event.getAllThemes(), removed), ...added])])
    })
    // Words that were written for a record bring it back when somebody else has deleted it.
    event.isDelete = false
  }

  private async loadThemes() {
    const { before, selectedThemes } = this
    const offered = await getAllThemes(getCalendar(this.event.calendarUuid)!)
    const all = [...new Set([...selectedThemes, ...before.themes, ...offered])].sort(byName)
    this.allThemes = [...all.filter((theme) => selectedThemes.includes(theme)), ...without(all, selectedThemes)]
  }
}
