import { birthdayIn } from '#app/base/ages.ts'
import { getColor, toHex, type Color } from '#app/base/colors.ts'
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toText } from '#app/base/json.ts'
import { dayOf, daysBetween, now, partsOf, timeZero, today, type Day, type WallTime } from '#app/base/time.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { RepeatAttribute } from './repeat/repeat-attribute.ts'
import { RepeatUnit } from './repeat/repeat-unit.ts'

export const CalendarEventAttr = {
  backgroundImage: 'backgroundImage',
  flexScheme: 'flexScheme',
  fontColor: 'fontColor',
  repeatInterval: 'repeatInterval',
  birthdayTime: 'birthdayTime',
  birthdayAge: 'birthdayAge',
  birthdayPhoto: 'birthdayPhoto',
  category: 'category',
} as const
export type CalendarEventAttr = EnumOf<typeof CalendarEventAttr>

export const CountdownDaysAttr = { isBirthdayAge: 'isBirthdayAge', cardType: 'cardType' } as const
export type CountdownDaysAttr = EnumOf<typeof CountdownDaysAttr>

export const CountdownDaysCardType = { countdownDay: 'countdownDay', birthday: 'birthday', memorial: 'memorial' } as const
export type CountdownDaysCardType = EnumOf<typeof CountdownDaysCardType>

interface Seen {
  now?: WallTime
  /** The day that is counted to, where the event comes again. */
  eventTime?: WallTime
}

/** What the attributes of an event say: its rule, its card and its looks. */
export abstract class CountdownEvent extends AttributeMixin(SyncDbInterface) {
  title?: string
  /** For a birthday the day of birth. */
  eventTime?: WallTime
  deadTime?: WallTime
  eventType: string[] = []
  /** Its rule was set on this phone, since the app began. */
  isRuleSetHere = false

  /** The event's own rule, or a new one that isn't part of it yet. */
  getRepeatAttribute(): RepeatAttribute {
    return this.getAttr(CalendarEventAttr.repeatInterval, RepeatAttribute) ?? new RepeatAttribute()
  }

  setRepeatAttribute(rule: RepeatAttribute) {
    this.isRuleSetHere = true
    this.setAttr(CalendarEventAttr.repeatInterval, rule)
  }

  /**
   * The rule by which the phone rings; none where it can't be read. A birthday comes every year, and the end that
   * another countdown once had counts only while it repeats.
   */
  get ringingRule(): RepeatAttribute | undefined {
    const rule = this.findAttr(RepeatAttribute, CalendarEventAttr.repeatInterval)
    if (!rule || rule.unit !== RepeatUnit.none || !this.isEventTypeCountDown()) return rule
    const unit = this.isBirthdayCard() ? RepeatUnit.year : RepeatUnit.none
    return RepeatAttribute.of({ ...rule, unit, deadTime: undefined })
  }

  isRemind() {
    return this.ringingRule?.getMaxDateTime() !== undefined
  }

  /** Its day has passed. */
  isExpired() {
    return this.deadTime !== undefined && this.deadTime !== timeZero && dayOf(this.deadTime) < today()
  }

  isEventTypeCountDown() {
    return this.eventType.includes('countdownDays')
  }

  getCountdownDaysCardType(): CountdownDaysCardType {
    return toEnum(this.getAttr(CountdownDaysAttr.cardType), CountdownDaysCardType) ?? CountdownDaysCardType.countdownDay
  }

  setCountdownDaysCardType(type: CountdownDaysCardType) {
    this.setAttr(CountdownDaysAttr.cardType, type)
  }

  isBirthdayCard() {
    return this.getCountdownDaysCardType() === CountdownDaysCardType.birthday
  }

  isMemorialDayCard() {
    return this.getCountdownDaysCardType() === CountdownDaysCardType.memorial
  }

  /** The switch "显示年龄" and this share one value. */
  isLunarBirthday() {
    return this.getAttr(CountdownDaysAttr.isBirthdayAge) === true
  }

  /** Midnights until the day, or since it. */
  getCountdownDaysLeftDays({ now: seen = now(), eventTime = this.eventTime }: Seen = {}) {
    if (this.isBirthdayCard()) return this.getBirthdayLeftDays({ now: seen })
    return eventTime ? Math.abs(daysBetween(seen, eventTime)) : 0
  }

  getBirthdayLeftDays({ now: seen = now() }: Seen = {}) {
    if (!this.isBirthdayCard() || !this.eventTime) return 0
    return daysBetween(seen, nextAnniversary(this.eventTime, dayOf(seen)))
  }

  /** On the day itself that of next year. */
  getNextBirthday(): WallTime | Day {
    if (!this.isBirthdayCard() || !this.eventTime) return now()
    const { year } = partsOf(now())
    const day = birthdayIn(year, this.eventTime)
    return day < now() ? birthdayIn(year + 1, this.eventTime) : day
  }

  /** The number of days and "天" follow it. */
  getCountdownDaysTitle({ now: seen = now(), eventTime = this.eventTime }: Seen = {}): string {
    if (!this.title) return ''
    const left = this.getCountdownDaysLeftDays({ now: seen, eventTime })
    if (this.isBirthdayCard()) return left ? `${this.title}的生日还有` : `${this.title}今天过生日`
    if (left === 0) return `${this.title}就是今天`
    return this.title + (eventTime && eventTime < seen ? '已经过去' : '还有')
  }

  getFontColor(): Color | undefined {
    return getColor(this.getAttr(CalendarEventAttr.fontColor, toText))
  }

  setFontColor(color: Color | undefined) {
    this.putAttr(CalendarEventAttr.fontColor, color === undefined ? undefined : toHex(color))
  }

  /** The name of a colour scheme. */
  getFlexScheme() {
    return this.getAttr(CalendarEventAttr.flexScheme, toText)
  }

  setFlexScheme(name: string | undefined) {
    this.putAttr(CalendarEventAttr.flexScheme, name)
  }

  getBackgroundImage() {
    return this.getAttr(CalendarEventAttr.backgroundImage, toText)
  }

  setBackgroundImage(address: string | undefined) {
    this.putAttr(CalendarEventAttr.backgroundImage, address)
  }

  getCategory() {
    return this.getAttr(CalendarEventAttr.category, toText)
  }

  setCategory(name: string) {
    this.setAttr(CalendarEventAttr.category, name)
  }

  /** Its copy in the event: others know the file by its address. */
  getBirthdayPhoto() {
    return this.findAttr<DbFileInfo>(DbFileInfo, CalendarEventAttr.birthdayPhoto)
  }

  setBirthdayPhoto(photo: DbFileInfo) {
    photo.setUuid()
    this.setAttr(CalendarEventAttr.birthdayPhoto, photo)
  }

  private putAttr(key: CalendarEventAttr, value: string | undefined) {
    if (value === undefined) this.removeAttr(key)
    else this.setAttr(key, value)
  }
}

/** The first one that isn't before that day. */
export function nextAnniversary(birth: WallTime, from: Day): Day {
  const { year } = partsOf(from)
  const day = birthdayIn(year, birth)
  return day < from ? birthdayIn(year + 1, birth) : day
}
