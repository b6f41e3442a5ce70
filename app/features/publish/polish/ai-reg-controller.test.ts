/*
 * Plays the assistant's side of the exchange: the socket's send and its listener are replaced, and
 * `tell` hands answers straight to the controller. Each test begins with a request already on its
 * way, for the text in `asked`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { make } from '#app/kit/controller.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ResponseDiaryCompletions } from '#app/services/chat/messages/diary-completions.ts'
import { setObserve } from '#app/store/row.ts'
import { AIRegController } from './ai-reg-controller.ts'

setObserve(shallowReactive)

/**
 * Six characters, just above the least five that a request needs.
 */
const asked = '今天去游泳了'
const socket = WebSocketController.businessInstance
let tell: (payload: object) => unknown
let field: QnRichTextEditingController
let polish: AIRegController
let calendar: DbAppsCalendar

beforeEach(() => {
  socket.status = 'connected'
  vi.spyOn(socket, 'send').mockReturnValue({ token: 1, request: '', body: '' })
  vi.spyOn(socket, 'addListenerToken').mockImplementation((token, hear) => {
    tell = (payload) => hear({ token, payload })
    // Once the controller stops listening, later answers go nowhere.
    return () => (tell = () => {})
  })
  calendar = new DbAppsCalendar()
  // Read anew at each call, so that a test can put another calendar in place.
  vi.spyOn(AIRegController.prototype, 'currentCalendar', 'get').mockImplementation(() => calendar)
  field = new QnRichTextEditingController()
  field.text = asked
  polish = make(AIRegController, {}, field)
  polish.onRequest()
})
afterEach(() => polish.close())

const answer = (text: string, isEnd = false) => tell(Object.assign(new ResponseDiaryCompletions(), { text, isEnd }))
const suggest = (text: string) => answer(JSON.stringify({ optimize_text: text }), true)

test('what may not leave the phone is not sent', () => {
  // The request made before each test is forgotten and then put away; while it is open, onRequest
  // would return at once.
  vi.mocked(socket.send).mockClear()
  polish.hide()
  calendar = DbAppsCalendar.of({ attribute: '{"StorageMode":"local"}' })
  polish.onRequest()
  expect([polish.isVisible, vi.mocked(socket.send).mock.calls]).toEqual([false, []])
})

// The last case swaps 了 for ，水很暖: four characters for one are more than twice as many, so they
// count as more text and go behind the suggestion.
test.each([
  ['behind it', `${asked}，水很暖`, '今天游了泳。，水很暖'],
  ['before it', `早上好😀${asked}`, '今天游了泳。早上好😀'],
  ['nowhere', '今天去了', '今天游了泳。'],
  ['in place of a word that the suggestion has, too', '昨天去游泳了', '昨天游了泳。'],
  ['in place of a word that the suggestion has changed', '今天去潜泳了', '今天游了泳。'],
  ['in place of its last letter', '今天去游泳，水很暖', '今天游了泳。，水很暖'],
])('a suggestion takes the place of the old text alone: written since %s', (_, written, expected) => {
  answer('今天')
  answer('游了')
  expect(polish.replyText).toBe('今天游了')
  field.text = written
  // The whole document comes last, and the field must not change until the suggestion is taken.
  suggest('今天游了泳。')
  expect(field.text).toBe(written)
  polish.onSelectText()
  expect(field.text).toBe(expected)
  expect(polish.isVisible).toBe(false)
})

// An empty document leaves the words that came before it; an answer that is no document replaces
// them.
test.each([
  ['{}', '游泳真好'],
  ['换个说法吧', '换个说法吧'],
])('an answer without a suggestion can be read, not taken: %s', (text, shown) => {
  answer('游泳真好')
  answer(text, true)
  expect(polish).toMatchObject({ replyText: shown, isSuggestion: false, isRequesting: false })
})

test('while a new suggestion is on its way the old one is gone', () => {
  suggest('旧的')
  polish.onRequest()
  expect(polish).toMatchObject({ replyText: '', isSuggestion: false, isRequesting: true })
})

test('a refusal and a lost link end the waiting, and say why', () => {
  tell(new WebSocketErrorResponse({ error: '今天的次数已用完', isRefusal: true }))
  expect(polish).toMatchObject({ isRequesting: false, errorText: '今天的次数已用完' })
  polish.onRequest()
  answer('今天')
  // The half answer goes with the link: what came so far is no suggestion and isn't shown.
  socket.status = 'disconnected'
  expect(polish).toMatchObject({ isRequesting: false, replyText: '', errorText: '网络连接失败，请稍后再试' })
})
