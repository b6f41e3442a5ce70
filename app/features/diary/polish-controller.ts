import { writeJson } from '#app/base/json.ts'
import type { Operation } from '#app/data/document/document.ts'
import { joinDocuments } from '#app/data/document/join-documents.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { onShowSelectedTag } from '#app/features/tag-picker/index.ts'
import type { Range } from '#app/kit/document/delta-editor.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { ReworkController } from '#app/kit/rework-controller.ts'
import type { ResponseDiaryCompletions } from '#app/services/chat/messages/diary-completions.ts'
import type { EntryController } from './entry-controller.ts'

const requirements = ['文字润色', '语言提升', '内容优化', '细节扩写', '情节续写', '格式优化']

const textOf = (operations: readonly Operation[]) =>
  operations.map(({ insert }) => (typeof insert === 'string' ? insert : '')).join('')

/** Has the assistant rework a paragraph, or all that is written on the page. */
export class PolishController extends ReworkController {
  isFull = false
  requirement = requirements[0]!
  prompt = ''
  /** What can take the place of what was sent. */
  reply?: readonly Operation[]
  private asked: Operation[] = []
  private readonly entry: EntryController

  constructor(entry: EntryController) {
    super()
    this.entry = entry
  }

  protected override get storageMode() {
    return this.entry.storageMode
  }

  /** The writer sees which paragraph is meant. */
  selectText() {
    const { start, end } = this.paragraph
    this.editor.select({ start, end: this.isFull ? start : end - 1 })
  }

  toggleScope() {
    this.isFull = !this.isFull
    this.selectText()
  }

  async pickRequirement() {
    const [chosen] = await onShowSelectedTag(this, {
      tagType: DbTagType.diaryGenerate,
      offered: requirements,
      selected: [this.requirement],
      isSingle: true,
      isFixed: true,
      viewType: 'tag',
      title: '怎么改',
      hintText: '搜索',
    })
    if (chosen) this.requirement = chosen.name
  }

  /** Answers whether there is something to wait for. */
  send() {
    const { editor, isFull, requirement: changeRequirement, prompt, paragraph } = this
    if (!textOf(editor.document).trim()) {
      snackbar('提示', '先写几句，叶叶才能帮你优化')
      return false
    }
    this.selectText()
    this.asked = editor.slice(this.range)
    return this.ask({
      type: 'diary',
      text: writeJson(editor.document),
      currentText: writeJson(editor.slice(paragraph)),
      changeRequirement,
      isFullOptimize: isFull,
      optimizeTextPrompt: prompt.trim(),
    })
  }

  /** In one step that can be undone. What somebody has written there since it was sent stays. */
  replace() {
    const { editor, isFull, range, reply, asked } = this
    if (!reply) return
    editor.replace(range, joinDocuments({ known: [asked], ours: editor.slice(range), theirs: [...reply] }))
    const cursor = isFull ? 0 : range.start + 1
    editor.select({ start: cursor, end: cursor })
    this.prompt = ''
    this.reset()
  }

  protected override read(answer: ResponseDiaryCompletions) {
    const reply = answer.toOperations()
    const text = textOf(reply ?? [])
    if (text.trim()) Object.assign(this, { reply, replyText: text })
  }

  protected override reset() {
    super.reset()
    this.reply = undefined
  }

  private get editor() {
    return this.entry.editor
  }

  /** What is sent, and makes room for the reply. */
  private get range(): Range {
    return this.isFull ? { start: 0, end: this.editor.length } : this.paragraph
  }

  /** The selected lines; from an empty line those before it count, then those behind it. */
  private get paragraph(): Range {
    const { editor } = this
    const { start, end } = editor.selection
    const chosen = { start: editor.lineAt(start).start, end: editor.lineAt(end).end }
    if (this.hasText(chosen)) return chosen
    let line = chosen
    while (line.start > 0 && !this.hasText(line)) line = editor.lineAt(line.start - 1)
    while (line.end < editor.length && !this.hasText(line)) line = editor.lineAt(line.end)
    return line
  }

  private hasText(range: Range) {
    return textOf(this.editor.slice(range)).trim() !== ''
  }
}
