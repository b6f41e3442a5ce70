/*
 * Turns a prompt's fields into the first message of a conversation. `onInit` chooses the fields
 * and ties them to a draft; `submitData` checks them, obtains the message and closes the form with
 * message and prompt. A prompt without options gets a single free question, whose text is the
 * message itself.
 */
import { toText, writeJson } from '#app/base/json.ts'
import type { ChatPrompts } from '#app/data/chat/prompt-library.ts'
import { PromptsForm } from '#app/data/forms/prompts-form.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { ChatProvider } from '#app/link/http/chat-provider.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

export interface PromptFormResult {
  /** The first message to the assistant. */
  msg: string
  prompt: ChatPrompts
}

/** For prompts without a form of their own. */
const newQuestion = () =>
  new PromptsForm({
    form_title: '请输入你的第一个问题？',
    form_hint: '描述你的问题',
    form_text_type: 'areatext',
    is_required: 1,
  })

/** Makes a first message to the assistant of what the user fills in. */
export class PromptFormController extends BaseController<ChatPrompts, PromptFormResult> {
  forms: readonly PromptsForm[] = []
  isSubmitting = false
  private draft!: DbDraft

  override onInit() {
    const { id, options } = this.prompt
    // With options, `forms` is that very array, so `findMessage` can read from `options` what was
    // entered here.
    this.forms = options.length ? options : [newQuestion()]
    const read = () => this.forms.map((form) => form.getEntered())
    // Entries are put back by position, so the draft relies on the order of the prompt's fields
    // staying the same.
    this.draft = keepDraft(this, `prompt ${id}`, read, (entered) => this.forms.forEach((form, index) => form.setValue(entered[index])))
  }

  get prompt() {
    return this.argv
  }

  get submitText() {
    return this.isSubmitting ? '正在提交...' : '提交'
  }

  async submitData() {
    if (!this.forms.every((form) => form.isVerify())) return snackbar('提示', '请填写完整的信息')
    if (this.isSubmitting) return
    this.isSubmitting = true
    await tryCall(async () => {
      const msg = await this.findMessage()
      // Throwing skips the two steps below: the draft is kept and the form stays open with what
      // was entered.
      if (!msg) throw new Error('没有得到可以提问的内容，请再试一次')
      void this.draft.keep('')
      this.popAndBack({ msg, prompt: this.prompt })
    })
    this.isSubmitting = false
  }

  /** The server words it, unless the user has written it himself. */
  private async findMessage() {
    const { id = 0, options } = this.prompt
    if (!options.length) return toText(this.forms[0]!.getValue())?.trim()
    // Keyed by `fromIdentify`: two fields with the same one would send only the later value. An
    // unanswered field is sent as an empty text.
    const values = options.map((form) => [form.fromIdentify, toText(form.getValue()) ?? ''])
    const reply = await ChatProvider.instance.promptsFormValue(id, writeJson(Object.fromEntries(values)))
    return reply.shouldBindWithResponse(({ msg }) => (toText(msg) ?? '').trim())
  }
}
