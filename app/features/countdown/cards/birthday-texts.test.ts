/*
 * Checks the card's sentences against a manual clock, since they depend on the current time; the
 * clock is reset after each test. The tap counts run past the last variant to show where the cycle
 * starts again.
 */
import { afterEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { birthdayFacts, bottomLine, topLine } from './birthday-texts.ts'

afterEach(() => setClock())

function birthday(eventTime: string, isBirthdayAge = false) {
  const event = DbCalendarEvent.of({ title: '小满', eventTime: `${eventTime}:00.000000` })
  event.setCountdownDaysCardType('birthday')
  if (isBirthdayAge) event.setAttr('isBirthdayAge', true)
  return event
}

const taps = [0, 1, 2, 3, 4, 5, 6, 7]

test('the lower line tells the age in ever other units', () => {
  setClock(new ManualClock('2026-05-15T08:30'))
  // From 31 March 08:00 to 15 May 08:30 it is 45 days and 30 minutes: 45 is 30 + 15 or 6 * 7 + 3,
  // and 45 * 1440 + 30 = 64830. Tap 7 starts over.
  expect(taps.map((tap) => bottomLine(birthday('2026-03-31 08:00'), tap))).toEqual([
    '320天后是小满的生日',
    '小满来到这个世界已经1月15天了',
    '小满来到这个世界已经6周3天了',
    '小满来到这个世界已经45天了',
    '小满来到这个世界已经64830分钟了',
    '小满来到这个世界已经1080小时了',
    '小满来到这个世界已经3889800秒了',
    '320天后是小满的生日',
  ])
  const today = birthday('2026-05-15 08:00')
  // Half an hour after birth, whole days and whole hours are both zero, hence the other sentence.
  // Tap 4 would tell 30 minutes.
  expect([0, 3, 5].map((tap) => bottomLine(today, tap))).toEqual(['今天是小满的生日', ...Array(2).fill('小满刚刚来到这个世界')])
})

test('the upper line begins with the coming birthday, whatever follows', () => {
  setClock(new ManualClock('2026-05-15T08:30'))
  const [next, born] = ['2027-03-05 星期五', '2024-03-05 星期二']
  const [lunarNext, lunarBorn] = ['丁未 羊 2027年正月廿八日 星期五', '甲辰 龙 2024年正月廿五日 星期二']
  const lines = (isAgeShown: boolean) => taps.slice(0, 5).map((tap) => topLine(birthday('2024-03-05 09:00', isAgeShown), tap))
  expect(lines(true)).toEqual([lunarNext, next, born, lunarBorn, lunarNext])
  // After tap 0 the birth dates lead the order, so tap 1 lands on its second entry, the lunar one.
  expect(lines(false)).toEqual([lunarNext, lunarBorn, lunarNext, next, born])
})

test('the back of the card counts to the next lunar birthday', () => {
  // By the solar date, 27 September, it would be seven days instead of five.
  setClock(new ManualClock('2026-09-20T08:30'))
  // The fifteenth of the eighth month: 25 September 2026.
  expect(Object.fromEntries(birthdayFacts(birthday('1958-09-27 09:00')))['💝 下次生日']).toBe(
    '距离小满的下一个农历生日(2026-08-15)还有 5天 那天是星期五',
  )
})
