/*
 * Searches the calendar's records while the user types and sends the same text as a question when
 * he asks. Each change of the field restarts a pause, after which a live query replaces the
 * previous one and fills the results. Once a question and its answer are in the chat logs, typing
 * no longer searches. Query, listener and pending search are owned by the page and end with it.
 */
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import type { DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { ChatType } from '#app/data/chat/db-chat-session.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { showGptTips } from '#app/features/chat/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ask } from '#app/services/chat/ask.ts'
import { QaTipsRequest, QaTipsResponse } from '#app/services/chat/messages/tips.ts'
import { foundRecords } from './found-records.ts'

/**
 * Milliseconds without a change of the field before a search starts.
 */
const pause = 500

/** One field to search one's records with, or to ask the assistant about them. */
export class QaController extends BaseController {
  inputText = ''
  searchResults: readonly DbMenstruation[] = []
  /** For which the results were found. */
  searchedText = ''
  /** What is being searched for. */
  found?: FollowedRows
  /** What was asked on this visit, with the answers. */
  chatLogs: readonly DbChatLogs[] = []
  qaTips = new QaTipsResponse()
  readonly scroll = new ScrollController()
  private lastSearchText = ''
  private cancelSearch: Cancel = () => {}
  private readonly webSocket = WebSocketController.businessInstance

  override onInit() {
    // Wrapped in a function because the field is replaced at each change; handing over its present
    // value would cancel nothing but the initial no-op.
    this.own(() => this.cancelSearch())
    this.addEver(() => this.inputText, () => this.onInputChange())
    // Listens before the request goes out, so that the answer can't come too early.
    this.own(this.webSocket.addListener(QaTipsResponse, (tips) => (this.qaTips = tips)))
    this.webSocket.send(new QaTipsRequest(), { prev: this })
  }

  override onReady() {
    return showGptTips('qa')
  }

  /** Once something was asked, the page is a conversation. */
  get isAsking() {
    return this.chatLogs.length > 0
  }

  async onSend() {
    const text = this.inputText.trim()
    if (!text) return
    if (!this.webSocket.isConnected) {
      this.webSocket.requestReconnect()
      return snackbar('网络连接失败', '当前无网络连接，只能进行本地搜索，无法向叶叶提问。请检查网络后重试。')
    }
    // Emptied before the answer is there, so the user can write on. The change also calls off a
    // search that is still waiting.
    this.inputText = ''
    const isStored = await tryToStore(async () => {
      const { question, answer } = await ask(text, this.conversation)
      this.chatLogs = [...this.chatLogs, question, answer]
    })
    // The page is a conversation now, so the results need no longer be followed. After a failure
    // the question goes back into the field, unless something new was typed there meanwhile.
    if (isStored) this.drop(this.found)
    else this.inputText ||= text
  }

  openSessions() {
    return toNamed('/home/big-event/qa/session-list', { prevController: this })
  }

  /** The first question has none yet: the server opens one. */
  private get conversation() {
    // The latest log with a session decides, so a later question continues that conversation.
    // Without one both ids are 0.
    const { chatSessionId = 0, botProfileId = 0 } = this.chatLogs.findLast((log) => log.chatSessionId) ?? {}
    return { chatType: ChatType.qa, calendarUuid: this.currentCalendar.uuid, chatSessionId, botProfileId }
  }

  private onInputChange() {
    // Comes before the check, so a change during a conversation still stops a search scheduled
    // earlier.
    this.cancelSearch()
    if (!this.isAsking) this.cancelSearch = clock.after(pause, () => this.search(this.inputText.trim()))
  }

  /** An emptied field leaves the results where they are. */
  private search(text: string) {
    // Typing 游, emptying the field and typing 游 again doesn't search anew: the query from the
    // first time is still live.
    if (!text || text === this.lastSearchText) return
    this.lastSearchText = text
    // The old query must end first, or its later changes would overwrite the new results.
    this.drop(this.found)
    // Sets the results and their text together, so the view can't show one search's results under
    // another's text.
    const show = (searchResults: DbMenstruation[]) => Object.assign(this, { searchResults, searchedText: text })
    this.found = this.own(new FollowedRows(() => foundRecords(text, this.currentCalendar).live(show)))
  }
}
