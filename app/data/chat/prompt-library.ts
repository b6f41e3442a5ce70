import { toInteger, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { newPromptsFormFromJson } from '#app/data/forms/record-form.ts'
import type { PromptsForm } from '#app/data/forms/prompts-form.ts'

/** What the assistant's library sends over HTTP; nothing of it is stored. */
abstract class LibraryRow {
  id?: number
  createdAt?: string
  updatedAt?: string

  constructor(json: JsonMap = {}) {
    this.id = toInteger(json.id)
    this.createdAt = toText(json.created_at)
    this.updatedAt = toText(json.updated_at)
  }

  static fromJsonArray<T>(this: new (json: JsonMap) => T, json: unknown): T[] {
    return toModels(json, (element) => new this(element))
  }
}

/** A prompt, with the form to fill in for it. */
export class ChatPrompts extends LibraryRow {
  userId?: number
  promptType?: string
  title?: string
  subTitle?: string
  describe?: string
  options: PromptsForm[]

  constructor(json: JsonMap = {}) {
    super(json)
    this.userId = toInteger(json.user_id)
    this.promptType = toText(json.prompt_type)
    this.title = toText(json.title)
    this.subTitle = toText(json.sub_title)
    this.describe = toText(json.describe)
    this.options = toModels(json.options, readField)
  }
}

/** A choice that may be left out isn't made beforehand. */
function readField(json: JsonMap) {
  const field = newPromptsFormFromJson(json)
  if (field.formTextType === 'radio' && field.isRequired !== 1) field.selectedValue = ''
  return field
}

/** A question that is suggested. */
export class QuestionGuide extends LibraryRow {
  title?: string
  subTitle?: string
  promptId?: number
  answer?: string
  prompt?: string
  askType?: number
  sort?: number

  constructor(json: JsonMap = {}) {
    super(json)
    this.title = toText(json.title)
    this.subTitle = toText(json.sub_title)
    this.promptId = toInteger(json.prompt_id)
    this.answer = toText(json.answer)
    this.prompt = toText(json.prompt)
    this.askType = toInteger(json.ask_type)
    this.sort = toInteger(json.sort)
  }
}

/** A conversation of the user's about a prompt. */
export class ChatSession extends LibraryRow {
  userId?: number
  title?: string
  userListJson?: string
  promptId?: number
  prompt?: string
  status?: string

  constructor(json: JsonMap = {}) {
    super(json)
    this.userId = toInteger(json.user_id)
    this.title = toText(json.title)
    this.userListJson = toText(json.user_list_json)
    this.promptId = toInteger(json.prompt_id)
    this.prompt = toText(json.prompt)
    this.status = toText(json.status)
  }
}

/** A message of it, or what the page puts between the messages. */
export class ChatLogs extends LibraryRow {
  chatSessionId?: number
  userId?: number
  role?: string
  context?: string
  /** The row's heading. */
  attr?: string
  status?: string
  stop?: unknown
  tokenQuotaUsed?: number
  /** How the page draws the row. */
  windowType?: string

  constructor(json: JsonMap = {}) {
    super(json)
    this.chatSessionId = toInteger(json.chat_session_id)
    this.userId = toInteger(json.user_id)
    this.role = toText(json.role)
    this.context = toText(json.context)
    this.attr = toText(json.attr)
    this.status = toText(json.status)
    this.stop = json.stop
    this.tokenQuotaUsed = toInteger(json.token_quota_used)
    this.windowType = toText(json.window_type)
  }
}
