/*
 * Builds a sample page with its categories and ten countdowns that are tagged with them, all in
 * memory. The dates are reckoned from the current time and partly random, so the examples differ
 * from one call to the next.
 */
import { randomBelow } from '#app/base/random.ts'
import { add, dayFrom, dayStart, now, partsOf } from '#app/base/time.ts'
import { DbCalendarEvent, EventType } from '#app/data/events/db-calendar-event.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { TagTopic } from '#app/data/tag/tag-topic.ts'

/** A page of countdowns as it may look one day; nothing of it is ever stored. */
export function previewPage() {
  const topic = new TagTopic()
  topic.addKeyword(['生日', '纪念日', '购物', '活动', '美妆'])
  const page = new DbTags()
  page.setAttrObj(topic)
  return page
}

export function previewEvents(): DbCalendarEvent[] {
  const { year, month } = partsOf(now())
  // The number is an upper limit: within(14) lies less than 14 days ahead.
  const within = (days: number) => add(now(), { days: randomBelow(days) })
  // The shopping day is tied to the current year, so from 12 November on it has already passed,
  // while the others drawn by within don't lie behind.
  const events: [title: string, category: string, eventTime: string][] = [
    ['巴黎旅行', '活动', within(90)],
    ['闺蜜生日', '生日', within(60)],
    ['男朋友生日', '生日', within(150)],
    ['恋爱两周年纪念日', '纪念日', within(120)],
    ['双十一购物节', '购物', dayStart(dayFrom(year, 11, 11))],
    ['岚屿乐团演唱会', '活动', within(180)],
    ['半年护肤套装到期', '美妆', within(30)],
    ['头发护理约定', '美妆', within(14)],
    ['研究生考试', '活动', within(240)],
    ['发工资啦！', '购物', dayStart(dayFrom(year, month + 1, 15))],
  ]
  return events.map(([title, category, eventTime]) =>
    DbCalendarEvent.of({ title, eventTime, tags: [category], eventType: [EventType.countdownDays] }),
  )
}
