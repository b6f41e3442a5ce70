/*
 * Sends a year of invented runs through a running server and checks that the tag page, the life
 * counts and the most frequent word agree. The runs are uploaded by one client, downloaded into
 * the local store and then read by two controllers. The expected sums are worked out from the same
 * numbers that went into the sentences, so a misread sentence makes the test fail.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { TagTopic } from '#app/data/tag/tag-topic.ts'
import '#app/data/collections.ts'
import { TagsController } from '#app/features/tag-statistics/page/tags-controller.ts'
import { rangeOf, year } from '#app/kit/charts/periods.ts'
import { make } from '#app/kit/controller.ts'
import { downloadChanges } from '#app/link/sync/download.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { runWithServer } from '#app/link/testing/run-with-server.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { setObserve } from '#app/store/row.ts'
import { ProfileStatController } from './profile-stat-controller.ts'

setObserve(shallowReactive)

let server: Awaited<ReturnType<typeof runWithServer>>
beforeAll(async () => {
  server = await runWithServer()
  await logIn(server, '13800000001')
})
afterAll(() => server.close())

/**
 * Four ways to tell of a run, taken in turn. Two of them don't contain 跑步, and one gives the time
 * in hours, yet each must count as a run.
 */
const forms: ((km: number, minutes: number) => string)[] = [
  (km, minutes) => `早上跑步${km}公里，用时${minutes}分钟`,
  (km, minutes) => `晨跑${km}km ${minutes}min`,
  (km, minutes) => `没想到下雨了，还是去跑了${km}公里，花了${minutes}分钟`,
  (km, minutes) => `和老公去跑步，跑了${km}公里，${Math.floor(minutes / 60)}小时${minutes % 60}分钟`,
]

test('a year of runs comes to the same on the server, under its tag and in 数图', async () => {
  const { client, calendar } = await server.phone('13800000001')
  const { uuid } = calendar
  // The remainders spread the values without chance: 1.0 to 15.9 km and 61 to 130 minutes, so the
  // form with hours has at least one.
  const runs = Array.from({ length: 365 }, (_, day) => ({ day, km: (10 + ((day * 37) % 150)) / 10, minutes: 61 + ((day * 13) % 70) }))
  const rows = runs.map(({ day, km, minutes }) => {
    const time = `${Temporal.PlainDate.from('2026-01-01').add({ days: day })} 08:00:00.000000`
    const say = forms[day % forms.length]!(km, minutes)
    return {
      ...{ uuid: 1000 + day, calendar_uuid: uuid, user_id: 0, is_delete: false },
      ...{ form_name: 'voice_record', record_type: ['voice_record'] },
      ...{ event_date: time, created_at: time, updated_at: time, content: JSON.stringify({ voice_record: { say } }) },
    }
  })
  // In parts of 50 the 365 rows take eight uploads, the last with 15.
  for (let first = 0; first < rows.length; first += 50) await client.upload({ DbMenstruation: rows.slice(first, first + 50) })
  await downloadChanges()

  const topic = DbTags.of({ calendarUuid: uuid, name: '运动', tagType: ['fixed'], uuid: 2301 })
  topic.setAttrObj(Object.assign(new TagTopic(), { keywords: ['跑步'] }))
  await topic.save()
  const current = DbCalendarUserIndex.of({ calendarUuid: uuid })
  const tags = make(TagsController, { arguments: { current, argv: topic } })
  tags.setSelectedTimeRange('year')
  tags.setDateTimeRange(rangeOf(year, '2026-05-01'))
  const life = make(ProfileStatController, { arguments: { current } })
  const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
  // Tenths are added as whole numbers, so that no rounding error gathers: 30960 tenths are 3096
  // km.
  const [km, minutes] = [sum(runs.map((run) => Math.round(run.km * 10))) / 10, sum(runs.map((run) => run.minutes))]
  // 34795 minutes come to 24 days, 3 hours and 55 minutes.
  const time = [[`${Math.floor(minutes / 1440)}`, '日'], [`${Math.floor((minutes % 1440) / 60)}`, '小时'], [`${minutes % 60}`, '分钟']]
  await vi.waitFor(() =>
    expect(tags.figures.values).toEqual([
      { name: '跑步距离', count: 365, parts: [[String(km), 'km']] },
      { name: '跑步', count: 365, parts: time },
    ]),
  )
  await vi.waitFor(() => expect(life.totalInspirationCount).toBe(365))
  const [word] = await TagServices.getCalendarInstance({ uuid }).getHighFrequencyWords()
  expect(word).toEqual({ keyword: '跑步', count: 365 })
  for (const page of [tags, life]) page.close()
})
