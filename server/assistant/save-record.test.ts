/*
 * Drives a Core over an in-memory database the way a phone does, and checks what the server makes
 * of a record's words: entries of the account book, keywords, tags and themes. Each test begins
 * with the login in start, sends rows with upload and reads them back with download or entries.
 * Edits are ordered by the seconds that at puts into updated_at, not by when they are sent, so a
 * test can let one come too late. readNext swaps the findings of a single reading, to try what
 * happens when readers disagree.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { paths } from '#protocol/names.ts'
import { type Asker, Core } from '../core.ts'
import type { Message } from '../socket/connection.ts'
import { realWorld } from '../world.ts'
import type { Sum } from './reading/findings.ts'
import * as reader from './reading/read-words.ts'

// With spy the real functions still run, while readNext can replace a single call of readWords.
vi.mock('./reading/read-words.ts', { spy: true })

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let core: Core
let phone: Asker & { calendar: Json }
let lines: string[]
/**
 * One test calls this again halfway, to stand for a server that has lost everything. It sets core,
 * phone and lines anew, so the calendar's uuid has to be read from phone afterwards.
 */
async function start() {
  lines = []
  core = new Core({ database: ':memory:', world: { ...realWorld, log: (line) => void lines.push(line) } })
  const device = core.register('phone', 'key')
  await core.call(paths.sendSms, { phone: '13800000001' }, { device })
  // The login code comes out in the log, as the last four characters of the newest line. So
  // sendSms has to run first, and nothing may log a line between the two calls.
  const { payload } = await core.call(paths.smsLogin, { phone: '13800000001', sms_code: lines.pop()!.slice(-4) }, { device })
  const { session_id: sessionId, default_calendar } = payload as Json
  phone = { device, sessionId, calendar: default_calendar.calendar }
}
beforeEach(start)
afterEach(() => core.close())

/**
 * Gives the row as the server answers it, with its error and with what the server has added, so
 * that a test can build its next edit on it.
 */
async function upload(row: Json, table = 'DbMenstruation'): Promise<Json> {
  const { payload } = await core.call(paths.sync, { data: JSON.stringify([{ table, data: [row] }]) }, phone)
  return (payload as Json).items[0].data[0]
}

async function download(table: string): Promise<Json[]> {
  // Counting from 0 brings deleted rows as well; who wants only the living ones filters by
  // is_delete, as amounts does.
  const { payload } = await core.call(paths.syncIncremental, { param: JSON.stringify({ [table]: 0 }) }, phone)
  return (payload as Json).items[0]?.data ?? []
}

/** The account book, the oldest entry first. */
async function entries(): Promise<Json[]> {
  const rows = await download('DbMenstruation')
  return rows.filter(({ form_name }) => form_name.startsWith('accounting')).sort((a, b) => a.id - b.id)
}

const amounts = async () =>
  (await entries()).filter(({ is_delete }) => !is_delete).map((entry) => entry.reserved_number_fields3)

/** An edit at this second of a minute that is still to come: the server's own rows are older. */
const at = (second: number, changes: Json = {}) => ({ ...changes, updated_at: `2099-03-05 08:09:${10 + second}.000000` })
const say = (text: string) => ({ content: JSON.stringify({ voice_record: { say: text } }) })

/**
 * The uuid is 7 unless changes names another, so a second call edits the same record instead of
 * making a new one. The changes come last and override even the time.
 */
const record = (text: string, changes: Json = {}) => ({
  ...{ uuid: 7, form_name: 'voice_record', is_delete: false, calendar_uuid: phone.calendar.uuid, user_id: 0 },
  ...{ event_date: '2024-03-05 08:00:00', created_at: '2024-03-06 09:00:00.000000', attribute: '{"word":1}' },
  ...at(0, say(text)),
  ...changes,
})

test('a sum in a record becomes an entry, of which the phone that sent the record hears, too', async () => {
  const messages: Message[] = []
  core.connect(phone, { send: (message) => void messages.push(message), close() {} })
  const sent = await upload(record('花了38元，真好', { theme_uuids: ['5'] }))
  const [entry] = await entries()
  expect((messages.at(-1)!.data as Json).data.DbMenstruation).toEqual([entry])
  expect(JSON.parse(sent.attribute)).toMatchObject({ word: 1, accounting_expense: [entry!.id] })
  expect(entry).toMatchObject({
    ...{ form_name: 'accounting_expense', reserved_number_fields3: 38, theme: ['其他支出'], theme_uuids: ['5', '2222222203'] },
    ...{ event_date: '2024-03-05 08:00:00', created_at: '2024-03-06 09:00:00.000000', user_id: sent.user_id },
  })
  expect(JSON.parse(entry!.content).db_context.text).toBe('花了38元')
})

/**
 * The index counts deleted entries too, since entries keeps them. Second 1 lies between the first
 * upload at 0 and the next write, which is mostly at 2.
 */
const correct = async (index: number, changes: Json, second = 1) =>
  upload({ ...(await entries())[index], ...at(second, changes) })
/**
 * Sends the record whole, with the attribute {"word":1} again: the entry ids that the server has
 * put there are missing from it, and the server has to know them by itself.
 */
const write = (second: number, text: string, changes: Json = {}) => upload(record(text, at(second, { ...say(text), ...changes })))
const remove = (second: number) => write(second, '', { is_delete: true })

// A row holds a title, the first text, what happens then, and the amounts that remain. Before
// anything happens, the first entry is corrected to 36. In the third row coffee 38 thus becomes 36
// beside cake 20, and [36, 20] remains although the new text turns them around, because amounts go
// by the entries' ids.
test.each<[string, string, () => Promise<unknown>, number[]]>([
  ['an amount that was corrected stands when other words change', '咖啡38元', () => write(2, '咖啡38元，好喝'), [36]],
  ['… but not when the sum itself is written anew', '咖啡38元', () => write(2, '咖啡40元'), [40]],
  ['what stands elsewhere in the text keeps its corrections', '咖啡38元', () => write(2, '蛋糕20元，咖啡38元'), [36, 20]],
  ['a sum that is taken out takes its entry along', '咖啡38元，蛋糕20元', () => write(2, '蛋糕20元'), [20]],
  ['… nor when it was said in a number that ends alike', '8元买菜', () => write(2, '38元买菜'), [38]],
  [
    'of two equal sums that were corrected one stays when the record says it once',
    '咖啡38元，咖啡38元',
    async () => (await correct(1, { theme: ['人情'] }, 2), await write(3, '咖啡38元')),
    [36],
  ],
  [
    '… and of two of which one was deleted the other',
    '咖啡38元，咖啡38元',
    async () => (await correct(0, { is_delete: true }, 2), await write(3, '咖啡38元')),
    [38],
  ],
  ['what is sent twice counts once', '咖啡38元', () => write(0, '咖啡38元'), [36]],
  ['a record goes with its entries', '咖啡38元，蛋糕20元', () => remove(2), []],
  [
    'a record that comes back brings its entries back once, in new words, with what was corrected',
    '咖啡38元，蛋糕20元',
    async () => (await remove(2), await write(3, '好喝的咖啡，咖啡38元，蛋糕25元')),
    [36, 25],
  ],
  [
    'a late correction doesn’t bring back what went with its record',
    '咖啡38元',
    async () => (await remove(2), await correct(0, { is_delete: false, reserved_number_fields3: 35 }, 3)),
    [],
  ],
  [
    'a deletion that came too late deletes nothing',
    '咖啡38元',
    async () => {
      await write(3, '咖啡38元，好喝')
      // Second 2 is older than the text of second 3, so the record stays.
      await remove(2)
      // This deletion is newer than the correction at second 1, but it is marked as having come
      // with the record's own. As the record still stands, so does the 36.
      await correct(0, { is_delete: true, attribute: '{"deletedWithRecord":true}' }, 2)
    },
    [36],
  ],
])('%s', async (_, text, happen, expected) => {
  await upload(record(text))
  await correct(0, { reserved_number_fields3: 36 })
  await happen()
  expect(await amounts()).toEqual(expected)
})

test('what phones give back to a server that has lost it stands once, as it was corrected', async () => {
  await upload(record('咖啡38元'))
  // The calendar_id was given by the old server. The uuid of the new calendar takes its place when
  // the entry is sent again.
  const [{ calendar_id: _, ...entry }] = (await entries()) as [Json]
  // Closed here because afterEach only reaches the core that start puts in its place.
  core.close()
  await start()
  // The entry arrives before its record, already corrected. The record that follows must recognise
  // it and not add a second one of 38.
  await upload({ ...entry, calendar_uuid: phone.calendar.uuid, reserved_number_fields3: 36 })
  await upload(record('咖啡38元'))
  expect(await amounts()).toEqual([36])
  await remove(2)
  expect(await amounts()).toEqual([])
})

test('an entry that is marked as deleted by a number, however large, doesn’t hold up its record', async () => {
  await upload(record('咖啡38元'))
  // 2 ** 53 is 9007199254740992, one more than the largest integer that JavaScript counts as safe.
  await correct(0, { is_delete: 2 ** 53 })
  expect(await write(2, '咖啡40元')).toMatchObject({ error: null })
})

test('what was deleted by hand stays deleted, also when its record is deleted and comes back', async () => {
  await upload(record('咖啡38元，蛋糕20元'))
  await correct(0, { is_delete: true })
  // The coffee at 39 still counts as the coffee of 38 that was deleted, so only cake 20 and tea 5
  // remain.
  await write(2, '咖啡39元，蛋糕20元，茶5元')
  expect(await amounts()).toEqual([20, 5])
  await remove(3)
  // Cake and tea went with the record and return with it; the coffee went by hand and doesn't.
  await write(4, '咖啡39元，蛋糕20元，茶5元')
  expect(await amounts()).toEqual([20, 5])
})

test('what is written instead of a deleted sum has an entry of its own', async () => {
  await upload(record('咖啡38元，蛋糕20元'))
  await correct(1, { is_delete: true })
  // The taxi shares no words with the deleted cake, so it doesn't inherit the deletion, unlike the
  // coffee that only got another price.
  await write(2, '咖啡38元，打车50元')
  expect(await amounts()).toEqual([38, 50])
})

test('an entry that was moved to another day stays there when its record gets another time', async () => {
  await upload(record('咖啡38元'))
  await correct(0, { event_date: '2024-03-01 12:00:00.000000' })
  await write(2, '咖啡38元', { event_date: '2024-03-05 10:00:00' })
  expect((await entries())[0]!.event_date).toMatch('2024-03-01 12:00')
})

/** Another reader takes the same words for something else. */
async function readNext(change: (sums: Sum[]) => Sum[]) {
  // The actual module is used so that the replacement starts from real findings without going
  // through the spy, where it could use up another replacement that is waiting.
  const { readWords } = await vi.importActual<typeof reader>('./reading/read-words.ts')
  // Holds for the next call only, and later ones read as usual. So it has to be set right before
  // the upload whose reading it is meant for.
  vi.mocked(reader.readWords).mockImplementationOnce((...words) => {
    const findings = readWords(...words)
    return { ...findings, sums: change(findings.sums) }
  })
}

test.each<[string, (sums: Sum[]) => Sum[]]>([
  ['names another category', (sums) => sums.map((sum) => ({ ...sum, category: '购物', clause: sum.clause.slice(1) }))],
  ['finds no sum there any more', () => []],
  ['fails', () => JSON.parse('')],
])('what was corrected by hand outlives a reader that %s', async (_, change) => {
  await upload(record('早上咖啡38元'))
  await correct(0, { theme: ['人情'] })
  await readNext(change)
  await write(2, '早上咖啡38元，好喝')
  // The list has exactly one entry, so the other reading has neither touched the corrected one nor
  // put a second beside it.
  expect((await entries()).map(({ theme, is_delete }) => [theme, is_delete])).toEqual([[['人情'], false]])
  // The real reader is back, and the text names no sum any more: then even a corrected entry goes.
  await write(3, '好喝')
  expect(await amounts()).toEqual([])
})

test.each<[string, Json, number[]]>([
  ['corrected', { reserved_number_fields3: 36 }, [36, 20]],
  ['deleted', { is_delete: true }, [20]],
])('what is %s by hand stays so, though another reading finds something else instead at the same moment', async (_, change, expected) => {
  await readNext(([coffee]) => [coffee!])
  await upload(record('咖啡38元，打车20元'))
  const [seen] = await entries()
  // Keeps the second sum only, as if the record said nothing of coffee, so the coffee's entry is
  // taken away.
  const findTaxi = () => readNext(([, taxi]) => [taxi!])
  await findTaxi()
  await write(1, '咖啡38元，打车20元，真好')
  // A correction to an entry that a reading took away can have the record read once more, in
  // followHand. That reading, too, is to find the taxi alone.
  await findTaxi()
  // The phone sends the entry as it knew it before the second reading. Corrected to 36 it stands
  // beside the taxi's 20; deleted, it leaves the 20 alone.
  await upload({ ...seen, ...at(2, change) })
  expect(await amounts()).toEqual(expected)
  // Now the real reader finds both sums. It must not add a second coffee, nor bring back the
  // deleted one.
  await write(3, '咖啡38元，打车20元')
  expect(await amounts()).toEqual(expected)
})

test('what an older record has beyond the hundred sums that are read stays', async () => {
  const text = Array.from({ length: 101 }, (_, index) => `茶${index + 1}元`).join('，')
  // The first reading gets the 101st sum by hand. The next one is real and stops at a hundred, yet
  // the entry beyond them must not count as taken out.
  await readNext((sums) => [...sums, { ...sums[0]!, amount: 101, clause: '茶101元' }])
  await upload(record(text))
  await write(2, `${text}，好喝`)
  expect(await amounts()).toHaveLength(101)
})

test('however much is written before them, words that were read once keep what was found in them', async () => {
  const text = '带宝宝玩，体重65公斤，跑步5公里，咖啡38元'
  const before = await upload(record(text))
  // The taxi sentence has 6 characters and the repeated one 5, so 6 + 1700 × 5 = 8506 characters
  // come before the old words.
  const after = await upload({ ...before, ...at(2, say(`打车50元。${'今天很好。'.repeat(1700)}${text}`)) })
  expect(await amounts()).toEqual([38, 50])
  const [{ keywords, theme }, { keywords: found, theme: filed }] = [before, after]
  expect([found, filed]).toEqual([expect.arrayContaining(keywords), theme])
  // Merges the values of all quantities by name. Only the names are compared below, sorted, so
  // neither their order nor their grouping matters.
  const values = ({ attribute }: Json) => Object.assign({}, ...JSON.parse(attribute).sharedQuantity.map((it: Json) => it.shared_value_map))
  expect(Object.keys(values(after)).toSorted()).toEqual(Object.keys(values(before)).toSorted())
})

test.each([
  ['a private record', { storage_mode: 'smart' }],
  ['a follow-up note', { attribute: '{"parent_id_index":3}' }],
  ['a page of the diary', { form_name: 'calendar_journal' }],
  ['what can’t be read', { content: '{' }],
])('%s makes no entry', async (_, changes) => {
  // The record itself is stored without an error; it just brings no entry.
  expect((await upload(record('花了38元', changes))).error).toBeNull()
  expect(await entries()).toEqual([])
})

test('a record is found by its numbers until its words say others; tags and documents of its writer stay', async () => {
  const document = { key: '文档', card_type: 'image_scan', document: '**正常**' }
  const documents = [{ text: '', shared_value_map: {}, card: { shared_value: [document] } }]
  const first = record('体重65.5公斤，跑步40分钟，晚上终于去了公园，带了两片面包', { keywords: ['家'], attribute: JSON.stringify({ sharedQuantity: documents }) })
  const sent = await upload(first)
  expect(sent).toMatchObject({ keywords: ['家', '体重', '跑步'], index_words: ['体重', '跑步', '公园', '面包'] })
  // The minutes of running bring a keyword but no tag: makeTags goes by values whose val_type is
  // num.
  expect((await download('DbTags')).map(({ name, tag_support }) => [name, tag_support])).toEqual([['体重', ['num']]])

  // 跑步 goes with the words that brought it, while 家 stays because the writer had put it there.
  const changed = await upload({ ...sent, ...at(1, say('体重64公斤')) })
  expect(changed).toMatchObject({ keywords: ['家', '体重'], index_words: ['体重'] })
  const [values, ...others] = JSON.parse(changed.attribute).sharedQuantity
  expect(values.shared_value_map).toEqual({ 体重: { name: '体重', unit: 'kg', val_type: 'num', val: 64 } })
  expect(others).toEqual(documents)
  // The first version bears second 0 and the stored one second 1, so the answer is what the server
  // holds, not what was sent.
  expect(await upload(first), 'an earlier version that comes again').toEqual(changed)

  const untagged = await upload({ ...changed, ...at(2, { keywords: ['家'] }) })
  // 体重 was already in the text when its keyword was taken off, so it stays off. The running is new
  // and brings its own.
  expect(await upload({ ...untagged, ...at(3, say('体重64公斤，跑步5公里')) }), 'taken off by hand').toMatchObject({
    keywords: ['家', '跑步距离', '跑步'],
  })
})

test('a tag in front of a number says what it is, whatever else the phone takes for values', async () => {
  const odd = [null, { shared_value_map: { 体重: null }, card: { shared_value: [null] } }]
  const sent = await upload(record('#体重 65.5公斤', { attribute: JSON.stringify({ sharedQuantity: odd }) }))
  // toMatchObject wants arrays of equal length, so this also shows that the odd quantities are
  // gone.
  expect(JSON.parse(sent.attribute).sharedQuantity).toMatchObject([{ shared_value_map: { 体重: { val: 65.5 } } }])
})

test('what a child weighs is no weight of the mother, but its own in its calendar', async () => {
  // The records write the name without its emoji, and 团团 has to be recognised all the same.
  const attribute = JSON.stringify({ AppsCalendarBabyCard: { baby_name: '团团🌱' } })
  const calendar = JSON.stringify({ uuid: 9, style: 'childrenCalendar', attribute, created_at: '2024-03-05 08:00:00' })
  const made = (await core.call(paths.calendarCreate, { calendar, apps_user: '{}' }, phone)).payload as Json
  expect((await upload(record('团团体重8.5公斤'))).keywords).toEqual(['团团体重'])
  // Another uuid makes this a second record instead of an edit of the first.
  const own = record('团团体重8.5公斤', { uuid: 8, calendar_uuid: made.calendar.uuid })
  expect((await upload(own)).keywords).toEqual(['体重'])
})

test('a tag that was made for words carries numbers once there are some', async () => {
  const tag = { uuid: 8, name: '体重', tag_type: ['userTags'], calendar_uuid: phone.calendar.uuid, user_id: 0, is_delete: false }
  await upload({ ...tag, ...at(0) }, 'DbTags')
  await upload(record('体重65.5公斤'))
  // There is one tag in the list: the existing one was extended, and none of the same name was
  // added.
  expect(await download('DbTags')).toMatchObject([{ uuid: 8, tag_type: ['userTags'], tag_support: ['num'] }])
})

describe('themes', () => {
  const [life, baby, travel, album] = ['2222222301', '2222222303', '2222222305', '77']
  const topic = { ...{ uuid: 8, name: '相册', tag_type: ['userTheme'], user_id: 0, is_delete: false }, ...at(0) }
  const attribute = JSON.stringify({ page_parent_id_index: album, TagTopic: { keywords: ['三亚'] } })
  const analysis = { GptAnalyzeResults: { Context: '好', Classification: [], isProgress: false } }

  // The names of a record's themes lie in three places; this checks that they agree and then gives
  // the page ids. The record must carry GptAnalyzeResults, or reading Classification throws, so
  // tests without it look at theme_uuids directly.
  const filed = ({ theme, theme_uuids, attribute }: Json) => {
    const { CalendarEventThemes: themes, GptAnalyzeResults: analysis } = JSON.parse(attribute)
    expect([themes?.themes ?? [], analysis.Classification]).toEqual([theme ?? [], theme ?? []])
    return theme_uuids ?? []
  }

  test('a record is filed under what its words name, and its entries with it, until they name something else', async () => {
    await upload({ ...topic, attribute, calendar_uuid: phone.calendar.uuid }, 'DbTags')
    const sent = await upload(record('带宝宝去旅行，花了38元', { attribute: JSON.stringify(analysis) }))
    expect([filed(sent), sent.theme]).toEqual([[baby, travel], ['宝宝', '旅行']])
    expect((await entries())[0]).toMatchObject({ theme_uuids: [baby, travel, '2222222203'] })

    // Swaps 宝宝 for 生活, but leaves Classification as it was: filed then shows that the server
    // brings it in line.
    const byHand = { theme: ['旅行', '生活'], theme_uuids: [travel, life], attribute: withThemes(sent, ['旅行', '生活']) }
    const chosen = await upload({ ...sent, ...at(1, byHand) })
    expect(filed(chosen), 'what was taken off stays off').toEqual([travel, life])
    // 宝宝 is said again but was taken off by hand, 旅行 goes with the word that brought it, and 三亚 is
    // a keyword of the album.
    const changed = await upload({ ...chosen, ...at(2, say('宝宝在三亚，花了38元')) })
    expect(filed(changed), 'what was chosen stays').toEqual([life, album])
    expect(changed.keywords).toContain('三亚')
    expect((await entries())[0]).toMatchObject({ theme_uuids: [life, album, '2222222203'] })
  })

  const withThemes = ({ attribute }: Json, themes: string[]) =>
    JSON.stringify({ ...JSON.parse(attribute), CalendarEventThemes: { themes } })

  test('who renames a theme keeps its records there, until they say nothing of it', async () => {
    const tag = await upload({ ...topic, attribute, calendar_uuid: phone.calendar.uuid }, 'DbTags')
    const sent = await upload(record('翻了相册', { attribute: JSON.stringify(analysis) }))
    await upload({ ...tag, ...at(1, { name: '回忆' }) }, 'DbTags')
    // The text still has the old name, which the topic no longer bears, and the record must stay
    // on page 77.
    const renamed = await upload({ ...sent, ...at(2, say('翻了相册，笑了')) })
    expect(filed(renamed)).toEqual([album])
    expect(filed(await upload({ ...renamed, ...at(3, say('笑了')) }))).toEqual([])
  })

  // 学习 lies across 同学 and 习惯, and art inside start.
  test.each(['同学习惯了早起', 'start'])('%s names no theme whose name is only a part of other words', async (text) => {
    const art = { ...topic, name: 'art', attribute, calendar_uuid: phone.calendar.uuid }
    await upload(art, 'DbTags')
    expect((await upload(record(text))).theme_uuids ?? []).toEqual([])
  })

  test('nothing is filed where nobody wants that, and what says nothing of a theme lies nowhere', async () => {
    expect((await upload(record('今天下雨了'))).theme_uuids ?? []).toEqual([])
    const { calendar } = phone
    // The other settings are kept; aiCategory is what wishesOf gives as sort.
    const off = JSON.stringify({ ...JSON.parse(calendar.attribute || '{}'), aiCategory: false })
    await upload({ ...calendar, ...at(1, { attribute: off }) }, 'DbAppsCalendar')
    expect((await upload(record('带宝宝去旅行', { uuid: 9 }))).theme_uuids ?? []).toEqual([])
  })
})
