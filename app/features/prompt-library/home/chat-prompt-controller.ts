/*
 * Loads the conversations and the opening questions side by side, and opens the chat page for
 * whichever the user picks. The ways in differ only in the argument they build: a session id makes
 * the chat load its history, a `chatMessage` makes it ask at once. When a chat reports a new
 * session, the conversations are loaded afresh.
 */
import { UserChatSessionEvent } from '#app/data/app-events/user-chat-session-event.ts'
import { ChatSession, QuestionGuide } from '#app/data/chat/prompt-library.ts'
import { BaseController } from '#app/kit/controller.ts'
import { NetworkBusy } from '#app/kit/feedback/network-busy.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { ChatProvider } from '#app/link/http/chat-provider.ts'
import type { PromptChat } from '../chat/chat-controller.ts'
import type { PromptFormResult } from '../form/prompt-form-controller.ts'

/** Introduces the assistant: its prompts, the user's conversations so far, and questions to begin with. */
export class ChatPromptController extends BaseController {
  readonly network = this.own(new NetworkBusy())
  chatSessions: readonly ChatSession[] = []
  questionGuides: readonly QuestionGuide[] = []
  isHistoryOpen = true
  sessionsLoad = this.newSessionsLoad()
  readonly guidesLoad = new MoreRows(async () => {
    const reply = await ChatProvider.instance.questionGuide()
    this.questionGuides = QuestionGuide.fromJsonArray(await reply.responseMessage())
    return false
  })

  override onInit() {
    void this.sessionsLoad.load()
    void this.guidesLoad.load()
    this.eventListen(UserChatSessionEvent, () => {
      // A fresh load replaces the old one, which also makes an answer still under way to the old
      // one count for nothing.
      this.sessionsLoad = this.newSessionsLoad()
      void this.sessionsLoad.load()
    })
  }

  /** Without a question or a session, a conversation begins. */
  openChat(chat?: PromptChat) {
    return toNamed('/home/chat-prompt/chat', { prevController: this, argv: chat })
  }

  openSession({ id, title = '' }: ChatSession) {
    return this.openChat({ chatSessionId: id, title })
  }

  openGuide({ id, title = '', prompt, promptId }: QuestionGuide) {
    // The guide's title serves twice, as the page's title and as the question that is asked.
    return this.openChat({ prompt, promptId, chatMessage: title, questionGuideId: id, title })
  }

  onPromptFormResult({ msg, prompt: { id, title = '' } }: PromptFormResult) {
    return this.openChat({ prompt: '', promptId: id, chatMessage: msg, title })
  }

  /** The newest one counts, whichever answer comes last. */
  private newSessionsLoad() {
    const load: MoreRows = new MoreRows(async () => {
      const reply = await ChatProvider.instance.myChatSessions()
      const sessions = ChatSession.fromJsonArray(await reply.responseMessage())
      // Compared when the answer is there, not when the call starts. If load A is followed by load
      // B and A answers last, A is no longer `sessionsLoad` and its older list is dropped.
      if (load === this.sessionsLoad) this.chatSessions = sessions
      return false
    })
    return load
  }
}
