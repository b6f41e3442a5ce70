/*
 * Runs one server for the whole file and talks to it as phones do, over sockets, uploads and HTTP
 * calls, besides checking the mood rules directly. Helpers build records and questions as a phone
 * would send them, and ask carries a question through to its stored rows. As the server and its
 * data are shared, the tests sign in with phone numbers of their own, so that what one leaves
 * behind doesn't turn up in the answers of another. The answers are predictable because they come
 * without a model.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { runServer } from '../testing/running.ts'
import { moodOf } from './moods.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let server: Awaited<ReturnType<typeof runServer>>
beforeAll(async () => void (server = await runServer()))
afterAll(async () => {
  // Closing comes first, so that lines logged while closing are checked as well. Errors that the
  // server catches and only logs would otherwise pass unseen; here a line that doesn't begin with
  // "sms " fails the run.
  await server.close()
  expect(server.lines.filter((line) => !line.startsWith('sms '))).toEqual([])
})

/**
 * Counts on through the whole file, so records and messages made by the helpers don't share a uuid
 * unless a test sends the same object again on purpose.
 */
let uuid = 100
/**
 * The changes are spread last and therefore replace the defaults, which is how tests set another
 * day, owner or attribute.
 */
const record = (calendar: Json, say: string, changes: Json = {}) => ({
  ...{ uuid: ++uuid, calendar_uuid: calendar.uuid, is_delete: false, form_name: 'voice_record' },
  ...{ event_date: '2024-03-05 08:00:00', updated_at: '2024-03-05 08:09:10.000000' },
  content: JSON.stringify({ voice_record: { say } }),
  ...changes,
})

/** The phone's clock is far ahead. */
const message = (context: string, second: number) => ({
  ...{ uuid: ++uuid, local_id: 7, context, calendar_uuid: 0 },
  ...{ created_at: `2099-01-01 00:00:0${second}.000000`, updated_at: '2099-01-01 00:00:00.000000' },
})
/**
 * The question is dated one second before its empty answer row, so that the two keep their order
 * when sorted by created_at.
 */
const question = (text: string, changes: Json = {}) => ({
  ...{ user_log: message(text, 1), assistant_log: message('', 2), chat_session_id: 0, chat_type: 'qa' },
  ...changes,
})

/**
 * The stored rows are what it waits for; pieces and session are then picked from all that the
 * socket has heard, so they must have come before the rows. Each call opens and closes its own
 * socket, which keeps the pieces of one question apart from those of the next.
 */
async function ask({ client, calendar }: Awaited<ReturnType<typeof server.phone>>, asked: Json): Promise<Json> {
  const socket = await client.connect()
  await socket.send('ChatMessage', asked, calendar.id)
  const rows = await socket.next(({ data }) => data.data?.DbChatLogs)
  socket.close()
  const named = (name: string) => socket.heard.filter(({ response }) => response === name).map(({ data }) => data)
  return { pieces: named('ChatReceiveTypingMsg'), session: named('ChatSessionResponse')[0]?.session, rows: rows.data.data.DbChatLogs }
}

test('a question is answered once, with the days of what the family wrote and still has', async () => {
  const [one, other] = [await server.phone('13800000001'), await server.phone('13800000002')]
  const swim = record(one.calendar, '今天去游泳')
  await one.client.upload({ DbMenstruation: [swim] })
  const asked = question('我什么时候去游泳了？')
  const { pieces, session, rows } = await ask(one, asked)
  // The last piece repeats the whole answer and is marked as the end. Those before it, put back
  // into their order, must join to exactly the same text.
  const [whole, ...others] = pieces.toReversed()
  expect(whole).toMatchObject({ chat_log_uuid: asked.assistant_log.uuid, is_end: true })
  expect(whole.context).toContain('2024年3月5日：今天去游泳')
  expect(others.toReversed().map(({ context }: Json) => context).join('')).toBe(whole.context)

  const home = { chat_session_id: session.id, calendar_uuid: one.calendar.uuid }
  expect(session).toMatchObject({ user_id: one.userId, calendar_uuid: one.calendar.uuid, index_words: ['-qa-'] })
  expect(rows).toMatchObject([
    { ...home, uuid: asked.user_log.uuid, role: 'user', user_id: one.userId, created_at: asked.user_log.created_at },
    { ...home, uuid: asked.assistant_log.uuid, role: 'assistant', context: whole.context },
  ])
  expect(rows[1].updated_at > asked.assistant_log.updated_at, 'or the phone would keep its empty row').toBe(true)
  // The very same message uuids are sent again: the stored turn comes back, and the download that
  // follows shows that no second pair of rows was made.
  expect(await ask(one, asked)).toMatchObject({ session, rows })
  expect(await one.client.download('DbChatLogs')).toEqual(rows)

  // The other user has no record of swimming, so words of the first user's record must not reach
  // this answer.
  expect((await ask(other, question('游泳'))).rows[1].context).not.toContain('今天')
  // The deletion is dated 09:00:00, after the record's 08:09:10. From then on the record must not
  // be quoted, though its row once held the words.
  await one.client.upload({ DbMenstruation: [{ ...swim, is_delete: true, updated_at: '2024-03-05 09:00:00.000000' }] })
  expect((await ask(one, question('游泳', { chat_type: 'live' }))).rows[1]).toMatchObject({
    context: expect.not.stringContaining('今天'),
    chat_session_id: 0,
  })
})

test('with its call the assistant sends the conversation, the same one each time', async () => {
  const { client, userId, calendar } = await server.phone('13800000006')
  const socket = await client.connect()
  for (const name of ['PhoneCallRequest', 'ChatStartRequest']) server.controls.push(userId, name, {})
  // Both notifications may arrive close together, so each is picked by its type.
  const callOf = async (name: string) => (await socket.next(({ data }) => data.notification?.[0]?.type === name)).data
  const [call, start] = [await callOf('PhoneCallRequest'), await callOf('ChatStartRequest')]
  const [session] = call.data.DbChatSession
  expect(session).toMatchObject({ user_id: userId, calendar_uuid: calendar.uuid, chat_type: 'live' })
  expect([call, start].map(({ notification }) => notification[0].data.chat_session_id)).toEqual([session.id, session.id])
  socket.close()
})

test('a child is known by name: where she suggests questions, and in whichever calendar one asks for it', async () => {
  const phone = await server.phone('13800000012')
  const { client } = phone
  // The name has two characters because askedCalendars takes a name of a single one for no name at
  // all.
  const child = { uuid: 77, style: 'childrenCalendar', attribute: '{"AppsCalendarBabyCard":{"baby_name":"团团"}}' }
  const { calendar } = await client.call('/calendar/create', { calendar: JSON.stringify(child), apps_user: '{}' })
  const childs = (say: string) => record(calendar, say, { calendar_id: calendar.id })
  await client.upload({ DbMenstruation: [childs('团团长牙了'), childs('体重8公斤'), childs('会翻身了')] })
  await client.upload({ DbMenstruation: [record(phone.calendar, '在孩子王买了尿布', { event_date: '2024-02-01 08:00:00' })] })
  // Both weights are in the user's own calendar, but only the 3 kilograms are a child's. The
  // question about 团团 must find them along with the 8 in the child's calendar, and leave out the
  // 65.
  await client.upload({ DbMenstruation: ['我的体重65公斤', '宝宝出生时体重3公斤'].map((say) => record(phone.calendar, say)) })
  const socket = await client.connect()
  const { data } = await socket.ask('QaTipsRequest', {}, calendar.id)
  expect(data.questions).toContain('我什么时候提到过「团团」？')
  socket.close()
  const { context } = (await ask(phone, question('团团的体重是多少？'))).rows[1]
  for (const weight of ['体重8公斤', '体重3公斤']) expect(context).toContain(weight)
  expect(context).not.toContain('65公斤')
  // No name is said here, so 宝宝 may mean any child: the shared calendar of 团团 is searched though
  // the question is asked in another one, and the answer says whose record it is.
  expect((await ask(phone, question('宝宝什么时候长牙的？'))).rows[1].context).toContain('（团团）：团团长牙了')
  // The shop's name begins with the word for child, so the child's calendar is searched too. The
  // older purchase of February must still be found beside the newer record of March.
  const latest = (await ask(phone, question('上次在孩子王买了什么？'))).rows[1].context
  for (const found of ['会翻身了', '在孩子王买了尿布']) expect(latest).toContain(found)
  // A child is mentioned, but the weight asked for is the father's, so the user's own 65 kilograms
  // is right this time.
  expect((await ask(phone, question('孩子爸爸的体重是多少？'))).rows[1].context).toContain('65公斤')
})

test('who asks when he was unwell is answered from the records that say so', async () => {
  const phone = await server.phone('13800000013')
  const said = ['今天不舒服，早早睡了', '去了公园', '买了菜', '看了电影']
  await phone.client.upload({ DbMenstruation: said.map((say) => record(phone.calendar, say)) })
  const { context } = (await ask(phone, question('我什么时候不舒服？'))).rows[1]
  expect(context).toContain(said[0])
  expect(context).not.toContain('电影')
})

test('a record that is to fail is kept, named by its failure, and read at the next try', async () => {
  const { client, userId, calendar } = await server.phone('13800000007')
  const socket = await client.connect()
  server.controls.push(userId, 'SayContextError', {})
  const swim = record(calendar, '今天去游泳')
  // Sends the same record with the same uuid each time and waits for the reply that carries its
  // token, as other messages may come in between.
  const read = async () => {
    const token = await socket.send('SayContextRequest', { DbMenstruation: swim }, calendar.id)
    return (await socket.next((it) => it.token === token)).data
  }
  expect(await read()).toMatchObject({ type: 'SayContextError', data: { uuid: swim.uuid } })
  // The record is stored before it is read, so a failed reading doesn't lose it. The mark for
  // failing is removed when it is taken, which lets the next try succeed.
  expect(await client.download('DbMenstruation')).toMatchObject([{ uuid: swim.uuid }])
  expect(await read()).toMatchObject({ uuid: swim.uuid, message: expect.anything() })
  socket.close()
})

test('a record that is updated keeps what was said of the same words; other words, and who asks by hand, get a new answer', async () => {
  const { client, calendar } = await server.phone('13800000008')
  const socket = await client.connect()
  // The record arrives with a finished answer, which earlierAnswer accepts because it has a
  // Context, no Error and isn't in progress.
  const swim = record(calendar, '今天去游泳', { attribute: JSON.stringify({ GptAnalyzeResults: { Context: '真好！', isProgress: false } }) })
  await client.upload({ DbMenstruation: [swim] })
  const answerTo = async (event: Json, action: string) => {
    const token = await socket.send('ReqRetryRequestGpt', { event, action }, calendar.id)
    return (await socket.next((it) => it.token === token)).data.message.Context
  }
  // The phone marks the answer as in progress again and adds a comment count. The words are
  // unchanged, so the stored answer is given back; saving it must reset isProgress and keep the
  // count.
  const attribute = JSON.stringify({ comment_count: 1, GptAnalyzeResults: { Context: '真好！', isProgress: true } })
  const noted = { ...swim, attribute, updated_at: '2024-03-06 08:00:00.000000' }
  expect(await answerTo(noted, 'updateAndRetry')).toBe('真好！')
  expect(JSON.parse(String((await client.download('DbMenstruation'))[0]!.attribute))).toMatchObject(
    { comment_count: 1, GptAnalyzeResults: { Context: '真好！', isProgress: false } },
  )
  expect(await answerTo(noted, 'none')).toContain('今天去游泳')
  // Only the words differ in what is read from the record, and that is enough for the old answer
  // to be dropped.
  const run = { ...noted, content: record(calendar, '今天去跑步').content, updated_at: '2024-03-07 08:00:00.000000' }
  expect(await answerTo(run, 'updateAndRetry')).toContain('今天去跑步')
  socket.close()
})

// The graver sign decides: a fever of 39 degrees alone leads to 医生, while the same fever with 抽搐
// leads to 120.
test.each([
  ['哭了一晚上，不想活了', '12356'],
  ['活着没意思，我想死了', '12356'],
  ['活着好累，想去死', '12356'],
  ['宝宝发烧39度，一家人都很累', '医生'],
  ['发烧39度，抽搐了', '120'],
  ['宝宝咳得喘不上气', '120'],
  ['流产后一直发烧', '医生'],
])('also without a model "%s" is answered with whom to ask', (say, whom) => {
  expect(moodOf(say).answer).toContain(whom)
})

// Several sentences hold a grave word only by accident, across the border of two others: 去世 in
// 去世纪公园, 中风 in 途中风景, 流产 in 一流产品. Others turn a mood round by denying it, as 不开心 and 不哭了 do.
test.each([
  ['奶奶去世了', '难过'],
  ['爷爷中风去世了', '难过'],
  ['途中风景很美，就是冻得嘴唇发紫', '平静'],
  ['笑得我喘不过气', '开心'],
  ['周末去世纪公园，买了一流产品，想死你们了', '平静'],
  ['今天不开心', '难过'],
  ['宝宝不哭了，开心', '开心'],
  ['老公打我手机，说手术很顺利，太好了', '开心'],
])('without a model "%s" is taken for %s', (say, mood) => expect(moodOf(say).mood).toBe(mood))

test('conversations are continued and read over HTTP, but only by their user', async () => {
  const [{ client }, stranger] = [await server.phone('13800000003'), await server.phone('13800000004')]
  const { msg } = await client.call('/chat/prompts_form', { prompt_id: '1', value: '{"food":"南瓜","taste":"清淡"}' })
  expect(msg).toBe('今天吃什么\n食材：南瓜\n口味：清淡')
  // The length of the text serves as the question's uuid, so equal texts count as one question: 17
  // for the filled prompt and 2 for 南瓜, which is therefore a new one.
  const say = (chat_message: string, chat_session_id = 'null') =>
    client.call('/chat/create_chat_session', { chat_message, chat_session_id, question_uuid: String(chat_message.length) })
  // However often the phone tries, it is one question.
  const tries = await Promise.all([say(msg), say(msg)])
  // The third try comes when the first two are done, so it must find the stored answer, whereas
  // those two ran at the same time and had to share one.
  const [first] = (await say(msg)) as Json[]
  expect(tries).toEqual([[first], [first]])
  await say('南瓜', String(first!.chat_session_id))
  const [session, ...others] = (await client.call('/chat/my_chat_sessions')) as Json[]
  expect([session!.id, others]).toEqual([first!.chat_session_id, []])
  const read = { chat_session_id: String(session!.id) }
  const logs = (await client.call('/chat/chat_session_logs', read)) as Json[]
  // Two turns make four messages, the newest first: index 1 is the second question and index 2 the
  // first answer.
  expect(logs.map(({ role }) => role)).toEqual(['assistant', 'user', 'assistant', 'user'])
  expect([logs[1]!.context, logs[2]]).toEqual(['南瓜', first])
  // A conversation of somebody else is refused in the same words as one that doesn't exist.
  await expect(stranger.client.call('/chat/chat_session_logs', read)).rejects.toThrow('没有找到这个对话')
})

/**
 * The picture is an insert that is no text, and the line break stands alone at the end. The remark
 * must land in the last words before it, with picture and bold format kept.
 */
const diary = [{ insert: '去了' }, { insert: { image: 'a.jpg' } }, { insert: '公园', attributes: { bold: true } }, { insert: '\n' }]
const remark = '（测试润色：没有连接智能服务）'

test.each([
  ['a record', { type: 'voice_record', text: '去了公园' }, { optimize_text: `去了公园${remark}` }],
  [
    'a diary, with its pictures and formats',
    { type: 'diary', text: JSON.stringify(diary), is_full_optimize: true },
    diary.with(2, { ...diary[2]!, insert: `公园${remark}` }),
  ],
  ['a paragraph', { type: 'diary', text: '', current_text: '[{"insert":"早安\\n"}]' }, [{ insert: `早安${remark}\n` }]],
  ['what can’t be read', { type: 'diary', text: '{}', is_full_optimize: true }, undefined],
])('%s is reworked', async (_, wish, expected) => {
  const { client } = await server.phone('13800000005')
  const socket = await client.connect()
  const token = await socket.send('RequestDiaryCompletions', wish)
  // Waits for the end or an error, since the request that can't be read gets no final text and
  // would otherwise leave the test hanging.
  const { data } = await socket.next((it) => it.token === token && (it.data.is_end || it.data.error))
  socket.close()
  if (expected) expect(JSON.parse(data.text)).toEqual(expected)
  else expect(data.error).toBe('无法识别的请求')
})
