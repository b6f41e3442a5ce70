/*
 * Runs the feed, the toolbar and the welcome of a child's home against a local store and a clock
 * that the tests move by hand. The store tests save rows, make a controller for calendar 7 and
 * close it at the end. Live queries answer later than the save that set them off, so a changed
 * result is awaited with vi.waitFor. The welcome needs no rows of the store, only the clock from
 * which an age is counted.
 */
import { shallowReactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { toMMSS } from '#app/base/durations.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbAppsCalendar, DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import type { BabySleepContext } from '#app/data/menstruation/baby/baby-sleep-context.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { BabyStaticController } from './feed/baby-static-controller.ts'
import { timeSince } from './feed/feed-days.ts'
import { BabyToolbarController } from './quick/baby-toolbar-controller.ts'
import { welcome } from './welcome/welcome.ts'

setObserve(shallowReactive)

const today = '2024-03-10'
let clock: ManualClock
let current: DbCalendarUserIndex

beforeEach(async () => {
  // Ages and durations below count from 20:00: a picture of 18:30 is an hour and a half old.
  setClock((clock = new ManualClock(`${today}T20:00`)))
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7, style: DbAppsCalendarStyle.childrenCalendar }).save()
  current = DbCalendarUserIndex.of({ calendarUuid: 7 })
})

/**
 * Only makes the row; the test saves it. The values are spread last, so they can replace the
 * calendar or the form. The date must end with the minutes, as seconds are appended.
 */
const write = (date: string, values: Partial<DbMenstruation> = {}) =>
  DbMenstruation.of({ calendarUuid: 7, formName: 'voice_record', date: `${date}:00.000000`, ...values })

test('a child\'s home shows what was said, by days, the one that was changed last first', async () => {
  const last = write('2024-03-03 08:00')
  // The first four rows belong in the feed. Each of the other four has one reason to stay out:
  // another form, the hidden word, another child's calendar, deletion.
  const rows = [
    last,
    write(`${today} 08:00`, { formName: 'voice_record_image' }),
    write(`${today} 18:30`, { formName: 'voice_record_image' }),
    write(`${today} 09:00`),
    write(`${today} 10:00`, { formName: 'baby_sleep' }),
    write(`${today} 11:00`, { indexWords: ['<hidden>'] }),
    write(`${today} 12:00`, { calendarUuid: 8 }),
    write(`${today} 13:00`, { isDelete: true }),
  ]
  for (const row of rows) await row.save()
  const feed = make(BabyStaticController, { arguments: { current } })
  const days = () => feed.days.map(({ key, rows }) => [key, ...rows.map(({ date }) => date!.slice(11, 16))])
  await vi.waitFor(() => expect(days()).toEqual([[today, '18:30', '09:00', '08:00'], ['2024-03-03', '08:00']]))
  // From 18:30 to 20:00 it is 90 minutes. The 09:00 row is a plain voice_record, and the 08:00
  // picture isn't the day's last one, so neither gets a text.
  expect(feed.days[0]!.rows.map((row) => timeSince(row, feed.days[0]!))).toEqual(['1小时30分钟前', undefined, undefined])

  // The second gives the next save a later updatedAt than the other rows have, which brings the
  // old day to the front.
  await clock.advance(1000)
  last.setIconString('🎈')
  await last.save()
  await vi.waitFor(() => expect(days()[0]).toEqual(['2024-03-03', '08:00']))
  feed.close()
})

test('a type\'s latest record is that of the latest time, entered belatedly or not, also of a type below it', async () => {
  // Only 63 is a direct child of baby_home and can be a button; the weight belongs to 64, one
  // level below it.
  for (const app of [
    { id: 60, formName: 'baby_home', children: [63] },
    { id: 63, formName: 'baby_growth', children: [64] },
    { id: 64, formName: 'weight' },
  ])
    await DbApps.of(app).save()
  const record = write(`${today} 08:00`, { formName: 'weight' })
  await record.save()
  // The second weight is entered a minute later but dated a day earlier, so order of entry and
  // order of time disagree.
  await clock.advance(60_000)
  await write('2024-03-09 08:00', { formName: 'weight' }).save()
  const toolbar = make(BabyToolbarController, { arguments: { current } })
  // toBe wants the very object that was saved, not an equal one.
  await vi.waitFor(() => expect(toolbar.buttonOf(toolbar.topApps[0]!).lastRecord).toBe(record))
  toolbar.close()
})

test('a sleep is timed from its start until it ends, or another child is looked at', async () => {
  // 71 is not among the children of baby_home, so it gets no button even though it is stored.
  for (const app of [
    { id: 60, formName: 'baby_home', children: [67] },
    { id: 67, formName: 'baby_sleep' },
    { id: 71, formName: 'baby_breast_feeding' },
  ])
    await DbApps.of(app).save()
  const record = write(`${today} 19:59`, { formName: 'baby_sleep' })
  const { sleep } = record.getFormContext() as BabySleepContext
  // The timer starts a minute before the record's own date. Two minutes at 20:00 therefore prove
  // that the start of the sleep is counted, not the date.
  sleep.startTimer = `${today} 19:58:00.000000`
  record.updateContext()
  await record.save()

  const open = () => make(BabyToolbarController, { arguments: { current } })
  const [toolbar, left] = [open(), open()]
  expect(toolbar.topApps.map(({ id }) => id)).toEqual([67])
  const times = () => [toolbar, left].map((it) => toMMSS(it.buttonOf(it.topApps[0]!).elapsed))
  await vi.waitFor(() => expect(times()).toEqual(['02:00', '02:00']))
  // Closing must stop the timer of this toolbar's button: it stays at 02:00 while the other one
  // goes on to 02:30.
  left.close()
  await clock.advance(30_000)
  expect(times()).toEqual(['02:30', '02:00'])

  sleep.stopTimer()
  record.updateContext()
  await record.save()
  await vi.waitFor(() => expect(toolbar.buttonOf(toolbar.topApps[0]!).isActive).toBe(false))
  // Another half minute passes after the end, but the last reading of 02:30 has to stay.
  await clock.advance(30_000)
  expect(times()[0]).toBe('02:30')

  // Dated 20:01, after the other record, though this nap was from 09:00 to 10:00. By the time of
  // the sleep, the one from 19:58 is still the last.
  const morning = write(`${today} 20:01`, { formName: 'baby_sleep' })
  const nap = (morning.getFormContext() as BabySleepContext).sleep
  Object.assign(nap, { startTimer: `${today} 09:00:00.000000`, endTimer: `${today} 10:00:00.000000` })
  morning.updateContext()
  await morning.save()
  await clock.advance(1000)
  // This value held before the save too, so waiting for it would prove nothing; the clock is moved
  // on first instead.
  expect(toolbar.buttonOf(toolbar.topApps[0]!).lastTime).toBe(sleep.startTimer)
  toolbar.close()
})

// The days lie on both sides of a limit: whoever was born on 2023-03-11 lacks one day to a year
// and is told months and days, and 2018-03-11 still gives 5 and the words for 3 and above.
test.each([
  ['2024-03-10', '小宝宝团团加入我们！团团现在出生第 1 天，正是观察她'],
  ['2023-03-11', '团团现在11 个月零 28 天'],
  ['2023-03-10', '团团已经1岁了，她可能'],
  ['2021-03-10', '现在团团已经3岁，'],
  ['2018-03-11', '现在团团已经5岁，'],
  ['2018-03-10', '团团现在已经6岁了'],
  ['2012-03-10', '团团已经12岁了，站在成长的新起点'],
])('who was born on %s is welcomed with "%s"', (day, words) => {
  const card = AppsCalendarBabyCard.of({ babyName: '团团', babySex: '女', babyBirthday: `${day} 00:00:00.000000` })
  expect(welcome(card, '知夏')!.body).toContain(words)
})

test('names are welcomed as they are written, and nobody before his birth', () => {
  // The name looks like a gap of the template and the parent's like a replacement pattern; both
  // must come out unchanged. At 12 years the template has a title to show it.
  const card = { babyName: '[他]', babySex: '男' } as const
  const born = AppsCalendarBabyCard.of({ ...card, babyBirthday: '2012-01-01 00:00:00.000000' })
  expect(welcome(born, '$& **妈妈**')!.title).toBe('欢迎$& **妈妈**和勇敢的[他]，加入我们这个充满爱的旅程!')
  expect(welcome(AppsCalendarBabyCard.of({ ...card, babyBirthday: '2024-03-11 00:00:00.000000' }), '')).toBeUndefined()
})
