import { birthdayIn, getDisplayAge } from '#app/base/ages.ts'
import { toBoolean, toText, type JsonMap } from '#app/base/json.ts'
import { dayOf, isSameDay, now as currentTime, parseTime, partsOf, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'

/** What a children calendar knows of its child. */
export class AppsCalendarBabyCard {
  static readonly typeName = 'AppsCalendarBabyCard'
  babyName?: string
  babyBirthday?: WallTime
  babySex?: '男' | '女'
  /** Whether the baby pages show the card. */
  babyCard?: boolean
  /** "A型", "B型", "AB型" or "O型" */
  bloodType?: string

  static of(values: Partial<AppsCalendarBabyCard>) {
    return Object.assign(new AppsCalendarBabyCard(), values)
  }

  static fromJson(json: JsonMap) {
    return AppsCalendarBabyCard.of({
      babyName: toText(json.baby_name),
      babyBirthday: parseTime(json.baby_birthday),
      babySex: toText(json.baby_sex) as AppsCalendarBabyCard['babySex'],
      babyCard: toBoolean(json.baby_card),
      bloodType: toText(json.blood_type),
    })
  }

  toJson(): JsonMap {
    return {
      baby_name: this.babyName ?? null,
      baby_birthday: this.babyBirthday ?? null,
      baby_sex: this.babySex ?? null,
      baby_card: this.babyCard ?? null,
      blood_type: this.bloodType ?? null,
    }
  }

  /** The age in words, such as 1岁10个月5天, with a greeting on the day of birth and on birthdays; empty before. */
  getBirthdayTitle({ now = currentTime() }: { now?: WallTime } = {}) {
    const birthday = this.babyBirthday ?? unknownBirthday
    if (isSameDay(birthday, now)) return '恭喜新生！宝宝降临！🎉👶'
    if (dayOf(now) < dayOf(birthday)) return ''
    const age = ageTitle(birthday, now)
    return birthdayIn(partsOf(now).year, birthday) === dayOf(now) ? `今天是宝宝${age}生日` : age
  }
}
registerType(AppsCalendarBabyCard)

const unknownBirthday: WallTime = '2011-08-01 00:00:00.000000'

function ageTitle(birthday: WallTime, now: WallTime) {
  const { years, months, days } = getDisplayAge(birthday, now)
  if (years) return `${years}岁${months ? `${months}个月` : ''}${days ? `${days}天` : ''}`
  return months ? `${months}个月零${days}天` : `出生第${days || 1}天`
}
