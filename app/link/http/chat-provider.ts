import { paths } from '#protocol/names.ts'
import { BaseProvider } from './base-provider.ts'

/** The assistant may think for minutes. */
const longestAnswer = 270_000

export interface ChatModel {
  prompt?: string
  promptId?: number
  chatSessionId?: number
  chatMessage?: string
  questionGuideId?: number
  /** A question that is sent again is answered once. */
  questionUuid?: number
}

/** The server waits for "null" where there is no id. */
const chatForm = ({ prompt = '', promptId, chatSessionId, chatMessage = '', questionGuideId, questionUuid }: ChatModel) => ({
  prompt,
  prompt_id: String(promptId ?? null),
  chat_session_id: String(chatSessionId ?? null),
  chat_message: chatMessage,
  question_guide_id: String(questionGuideId ?? null),
  question_uuid: String(questionUuid ?? null),
})

/** Calls about the assistant's prompt library. */
export class ChatProvider extends BaseProvider {
  static readonly instance = new ChatProvider()

  promptList() {
    return this.postForMessage(paths.chatPrompts, { op: 'pull_up', last_id: '0', is_public: '1', type: '' })
  }

  questionGuide() {
    return this.postForMessage(paths.chatQuestionGuide)
  }

  myChatSessions() {
    return this.postForMessage(paths.chatSessions)
  }

  chatLogs(chat: ChatModel) {
    return this.postForMessage(paths.chatLogs, chatForm(chat))
  }

  createChatSession(chat: ChatModel) {
    return this.postForMessage(paths.chatCreateSession, chatForm(chat), { timeout: longestAnswer })
  }

  promptsFormValue(promptId: number, value: string) {
    return this.postForMessage(paths.chatPromptsForm, { prompt_id: String(promptId), prompt_form_id: '0', value })
  }
}
