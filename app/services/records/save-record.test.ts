/*
 * Checks how the hash tags of a published text become themes and keywords, and which words remain.
 * Each test starts from a local store with one calendar, one app and four tags, publishes through
 * the same service call, and compares the returned record with the stored one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setNotices } from '#app/link/notices.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { MenstruationServices } from './menstruation-services.ts'

const snackbar = vi.fn()
const notices = {
  snackbar,
  confirm: vi.fn(),
  isUserFree: vi.fn(),
  closeApp: vi.fn(),
  openLoginHome: vi.fn(),
  offerUpgrade: vi.fn(),
}
let calendar: DbAppsCalendar

beforeEach(async () => {
  setNotices(notices)
  await openLocalStore()
  await openMirrors()
  calendar = DbAppsCalendar.of({ uuid: 7, attribute: '{"StorageMode":"local"}' })
  await calendar.save()
  await DbApps.of({ id: 85, formName: 'voice_record' }).save()
  // Each name tries one difficulty: "a.b" has a dot that must match only a dot, and "亲子 阅读" has a
  // space that a hash tag can't contain.
  for (const [name, type] of [
    ['运动', 'fixed'],
    ['旅行', 'userTheme'],
    ['a.b', 'userTheme'],
    ['亲子 阅读', 'userTheme'],
  ] as const)
    await DbTags.of({ name, calendarUuid: 7, tagType: [type] }).save()
})

const publish = (say: string) =>
  MenstruationServices.webSocketSendRecordContext(calendar, { recordContext: VoiceRecordContext.of({ say }) })

// The themes needn't follow the text: "#运动 之后 #旅行" gives 旅行 first, the user's theme before the
// fixed one. A longer word such as "#运动会" is no match for 运动 and stays in the text, as do tags
// with no other words beside them.
test.each([
  ['#旅行 出发', '出发', ['旅行']],
  ['#运动 之后 #旅行', '之后', ['旅行', '运动']],
  ['＃a.b 一样 #aXb', '一样 #aXb', ['a.b']],
  ['#运动会 开始', '#运动会 开始', []],
  ['#亲子阅读 半小时', '半小时', ['亲子 阅读']],
  [' #运动 #旅行 ', '#运动 #旅行', ['旅行', '运动']],
])('"%s" is kept as "%s" under %j', async (text, say, theme) => {
  const record: DbMenstruation = await publish(text)
  expect(record).toMatchObject({ say, theme, storageMode: 'local', isPermanentSync: false })
  expect(record.getFirstTheme()?.name).toBe(theme[0])
  expect(record.getAttr('page_parent_id_index')).toBe(record.themeUuids[0])
  // Keywords come from the text as typed, so "#旅行 出发" keeps its tag here although only "出发" is
  // left to read.
  expect(record.keywords).toEqual(VoiceRecordContext.of({ say: text }).getTags())
  expect(await dbMenstruations.where(({ keywords }) => keywords.has(record.keywords[0]!)).first()).toBe(
    record,
  )
})

test('nothing empty is published, and the user is told', async () => {
  await expect(publish(' ')).rejects.toThrow('你发布的内容不能为空')
  expect(snackbar).toHaveBeenCalledWith('错误', '你发布的内容不能为空')
  expect(await dbMenstruations.where().count()).toBe(0)
})
