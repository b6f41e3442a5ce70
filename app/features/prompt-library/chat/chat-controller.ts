/*
 * Holds one conversation with the assistant. `onInit` either loads the history of a given session
 * or greets the user and asks the first question, if there is one. Each question becomes a row at
 * once, then waits in a queue until the earlier ones are done; `post` sends it and adds the
 * answer's rows or notes the failure. The session id of an answer is carried into later calls.
 */
import { eventBus } from '#app/base/events.ts'
import { generateUniqueId2 } from '#app/base/ids.ts'
import { getUserId } from '#app/base/login.ts'
import { UserChatSessionEvent } from '#app/data/app-events/user-chat-session-event.ts'
import { ChatLogs } from '#app/data/chat/prompt-library.ts'
import { BaseController } from '#app/kit/controller.ts'
import { NetworkBusy } from '#app/kit/feedback/network-busy.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { ChatProvider, type ChatModel } from '#app/link/http/chat-provider.ts'
import { failureOf } from '#app/link/http/transport.ts'
import type { PromptFormResult } from '../form/prompt-form-controller.ts'
import { PromptsController } from '../prompts-controller.ts'

/** What a conversation begins with: a question, or the session in which it goes on. */
export interface PromptChat extends ChatModel {
  title: string
}

const rowOf = (values: Partial<ChatLogs>) => Object.assign(new ChatLogs(), values)

/**
 * One shared row that `rows` puts at the end while answers are awaited; it never enters
 * `chatLogs`.
 */
const typing = rowOf({ windowType: 'typing' })

/** A conversation in which each question is one call, and the answer comes whole. */
export class ChatController extends BaseController<PromptChat | undefined> {
  title = ''
  chatLogs: readonly ChatLogs[] = [
    rowOf({ windowType: 'invite', attr: '🔔邀请奖励', context: '邀请好友注册，双方可获得100积分奖励.' }),
  ]
  /** Questions whose answers didn't come, and why. */
  unanswered: ReadonlyMap<ChatLogs, string> = new Map()
  readonly network = this.own(new NetworkBusy())
  readonly history = new MoreRows(() => this.loadHistory())
  private chat: ChatModel = {}
  /**
   * Counts waiting questions as well as the one being sent, so the typing row stays until the last
   * is done.
   */
  private awaited = 0
  /**
   * The end of the queue. `post` catches a failed call, so the next question still gets its turn.
   */
  private turn: Promise<unknown> = Promise.resolve()
  /**
   * What each question was asked with. A repeat sends the same `questionUuid` and settings, even
   * if `chat` has changed since.
   */
  private readonly asked = new Map<ChatLogs, ChatModel>()

  override onInit() {
    const { title, ...chat }: PromptChat = this.argv ?? { title: '创建新的回话' }
    const { chatMessage, chatSessionId } = chat
    this.title = title || (chatMessage ?? '')
    // The first message is taken out, as `chat` is the base of all later calls; `ask` puts in each
    // question's own text.
    this.chat = { ...chat, chatMessage: undefined }
    // A given session only loads its history: neither the welcome nor a `chatMessage` is added.
    if (chatSessionId) return this.history.load()
    this.show(rowOf({ windowType: 'welcome' }))
    if (chatMessage) void this.ask(chatMessage)
  }

  get rows() {
    return this.awaited ? [...this.chatLogs, typing] : this.chatLogs
  }

  /** Those of the page below, if it has them: they are there already. */
  get prompts() {
    return this.prevController?.findControllerOrNull(PromptsController) ?? this.findController(PromptsController)
  }

  usePromptCreateChatSession({ msg, prompt }: PromptFormResult) {
    // Must precede `ask`, which copies `chat`. The prompt stays set for the questions that follow.
    this.chat = { ...this.chat, promptId: prompt.id }
    return this.ask(msg)
  }

  /** Also once more, when no answer came. */
  answer(question: ChatLogs) {
    // The old failure goes before the new try, so the question isn't shown as failed while it
    // waits.
    this.unanswered = new Map([...this.unanswered].filter(([row]) => row !== question))
    this.awaited++
    // The first answer opens the session in which the others go on.
    return (this.turn = this.turn.then(() => this.post(question)))
  }

  private ask(text: string) {
    const question = rowOf({ userId: getUserId(), context: text, windowType: 'message' })
    this.asked.set(question, { ...this.chat, chatMessage: text, questionUuid: generateUniqueId2() })
    this.show(question)
    return this.answer(question)
  }

  private async post(question: ChatLogs) {
    // Read only when the turn comes. Of two questions asked quickly in a new conversation, the
    // second thus gets the session that the first one's answer opened.
    const { chatSessionId } = this.chat
    try {
      const reply = await ChatProvider.instance.createChatSession({ ...this.asked.get(question), chatSessionId })
      this.receive(ChatLogs.fromJsonArray(await reply.responseMessage()))
    } catch (error) {
      this.unanswered = new Map([...this.unanswered, [question, failureOf(error)]])
    }
    this.awaited--
  }

  private receive(answers: ChatLogs[]) {
    const chatSessionId = answers.findLast((row) => row.chatSessionId)?.chatSessionId
    // Fired only when the id is new, so the list of conversations reloads once for a new session
    // and not at each answer.
    if (chatSessionId && chatSessionId !== this.chat.chatSessionId) {
      this.chat = { ...this.chat, chatSessionId }
      eventBus.fire(new UserChatSessionEvent())
    }
    this.show(...answers)
  }

  /** The newest row comes first. */
  private async loadHistory() {
    const reply = await ChatProvider.instance.chatLogs(this.chat)
    const [invitation, ...others] = this.chatLogs
    const earlier = ChatLogs.fromJsonArray(await reply.responseMessage()).reverse()
    // An answer of c, b, a becomes invitation, a, b, c. Rows added while the history was loading
    // follow after it.
    this.chatLogs = [invitation!, ...earlier, ...others]
    return false
  }

  private show(...rows: ChatLogs[]) {
    this.chatLogs = [...this.chatLogs, ...rows]
  }
}
