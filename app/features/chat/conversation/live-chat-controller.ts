/*
 * Runs one conversation at a time: resetSession picks the talk, opens its stored messages and
 * looks up who is talking. Typed and spoken words both end in say, which hands them to ask and
 * puts them back in the field if they can't be stored. What the page shows is put together from
 * the stored rows, a greeting that exists only here and the words being spoken. Since talks can
 * change while something is awaited or recorded, the code compares talk objects by identity or
 * keeps the chat it began with.
 */
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbBotProfile } from '#app/data/chat/db-bot-profile.ts'
import { chatLogsOf, DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { ChatType } from '#app/data/chat/db-chat-session.ts'
import { VoiceInputMode, type SpeechToTextResult, type VoiceListenerCallback } from '#app/features/voice/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { ask, type Chat } from '#app/services/chat/ask.ts'
import { getBotProfile } from '#app/services/chat/chat-service.ts'
import { showGptTips } from '../first-notice.ts'
import { DictationController } from './dictation-controller.ts'
import { talkOf, type LiveChatArguments } from './live-chat-arguments.ts'

/** Who talks when nobody else was named. */
const yeyeId = 1
const yeye = () => DbBotProfile.of({ id: yeyeId, name: '叶叶', openingLine: '嗨，宝贝！最近有什么新鲜事吗？' })

/** Words that are being spoken, and where. */
interface Spoken {
  log: DbChatLogs
  talk: LiveChatArguments
  chat: Chat
}

/** A conversation with the assistant. */
export class LiveChatController extends BaseController<LiveChatArguments | undefined> {
  readonly scroll = new ScrollController()
  talk: LiveChatArguments = {}
  botProfile = yeye()
  messages!: QueryRows<DbChatLogs>
  /** Only shown: the server has a first line of its own. */
  private greeting?: DbChatLogs
  private spoken?: Spoken

  /** For the talk button. What is said goes where it was said, whatever is open by then. */
  readonly listenerCallback: VoiceListenerCallback = {
    onStartRecord: () => {
      const log = DbChatLogs.of({ role: 'user', typingText: '…' })
      // Talk and chat are captured now, because resetSession may replace them before the
      // recognised text arrives.
      this.spoken = { log, talk: this.talk, chat: this.chat }
      this.voice.talksIn = getCalendar(this.chat.calendarUuid)
      this.scroll.stayAtEnd()
    },
    onSendRecord: ({ text }: SpeechToTextResult) => {
      const { chat, log } = this.spoken!
      // Blank text, which is also what a failed recognition gives, asks nothing.
      return text.trim() && this.say(text, chat, log)
    },
  }

  get voice() {
    return this.findController(DictationController)
  }

  override onInit() {
    this.resetSession(this.argv ?? {})
    // A draft comes back through offer, so it also switches the input to the keyboard.
    keepDraft(this, 'talk', () => this.voice.textController.text, (text) => this.offer(text))
    this.addEver(() => this.voice.speechToTextController.result?.text, (text) => this.showSpoken(text))
  }

  override onReady() {
    return showGptTips('liveChat')
  }

  /** Another conversation takes the place of the one that is open. */
  resetSession(talk: LiveChatArguments) {
    this.drop(this.messages)
    // Must come before the query below, since the chat getter reads its session and calendar from
    // this.talk.
    this.talk = talk
    this.greeting = undefined
    this.messages = this.own(new QueryRows(chatLogsOf(this.chat)))
    void this.meet(talk)
  }

  private get chat(): Chat {
    const { chatSession, chatSessionId = 0, botProfileId } = this.talk
    // With || instead of ?? a calendar uuid of 0 also falls back to the current calendar.
    const calendarUuid = chatSession?.calendarUuid || this.currentCalendar.uuid
    return { chatType: ChatType.live, calendarUuid, chatSessionId, botProfileId: botProfileId || this.botProfile.id }
  }

  private async meet(talk: LiveChatArguments) {
    const { botProfileId, botProfile, chatSession, openingLine } = talk
    // A profile that came with the talk is used as it is, and the built-in one needs no lookup.
    const met = botProfile ?? (botProfileId === yeyeId ? undefined : await getBotProfile(botProfileId))
    // Another conversation may have been opened during the lookup; its profile and greeting
    // mustn't be overwritten by this late answer.
    if (talk !== this.talk) return
    this.botProfile = met ?? yeye()
    // The first non-empty one wins: the given line, the session's title, then the profile's own
    // line.
    const context = openingLine || chatSession?.title || this.botProfile.openingLine
    if (context && !chatSession?.isQa) this.greeting = DbChatLogs.of({ role: 'assistant', context })
  }

  /** The assistant has the first word. */
  private get isGreeted() {
    const { state, rows } = this.messages
    // Rows run from newest to oldest, so the last is the oldest message once the query has ended.
    // If the assistant already spoke first there, the greeting would double it; with no rows at
    // all it is shown.
    return state === 'ended' && this.greeting !== undefined && !rows.at(-1)?.isAssistant
  }

  /** From the oldest message to the newest. */
  get shown(): DbChatLogs[] {
    const stored = this.messages.rows.toReversed()
    const { spoken, voice, talk } = this
    // The spoken words appear only in the talk they belong to, and step aside once the same log
    // object is among the stored rows, so that it isn't listed twice.
    const isSaying = spoken?.talk === talk && (voice.isRecording || voice.isRecognizing) && !stored.includes(spoken.log)
    return [...(this.isGreeted ? [this.greeting!] : []), ...stored, ...(isSaying ? [spoken.log] : [])]
  }

  async onInputTextPublish(text: string) {
    if (!text.trim()) return
    // Cleared before sending, because offer fills only an empty field: cleared afterwards, words
    // that couldn't be stored would be lost.
    this.voice.clearText(false)
    await this.say(text)
  }

  /** Words that can't be stored lie in the field, typed or spoken. */
  private async say(text: string, chat = this.chat, question?: DbChatLogs) {
    this.scroll.stayAtEnd()
    const isStored = await tryToStore(() => ask(text.trim(), chat, { isWelcome: this.isGreeted, question }))
    if (!isStored) this.offer(text)
  }

  /** To be changed and sent. */
  private offer(text: string) {
    this.voice.inputMode = VoiceInputMode.keyboard
    // Whatever the user has typed in the meantime stays; the offered text is then dropped.
    this.voice.textController.text ||= text
  }

  private showSpoken(text: string | undefined) {
    if (text && this.spoken) this.spoken.log.typingText = text
  }

  /** Whoever came from the list of sessions goes back there. */
  async openSessions() {
    const { name } = this.routeEntry!
    // For '/home/big-event/qa/session-list/live-chat' the list lies below, so going back is
    // enough. From '/home/live-chat' the list is opened on top and hands back the chosen session,
    // or nothing.
    if (name.includes('/session-list')) return this.popAndBack()
    const session = await toNamed(`${name}/session-list` as '/home/live-chat/session-list', { prevController: this })
    if (session) this.resetSession(talkOf(session))
  }
}
