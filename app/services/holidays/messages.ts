/*
 * Turns the yearly calendar of holidays and solar terms into objects and back into JSON.
 * CalendarResponse is the root: its fromJson builds the nested entries and its toJson writes them
 * under the same keys, so a calendar can be stored and read again. Times all pass through
 * readTime, which decides between a default and an error. Every class is registered under its
 * typeName at the end of the module.
 */
import { toInteger, toList, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'

/** Asks for the holidays and solar terms of a year. */
export class ReqCalendar {
  static readonly typeName = 'ReqCalendar'
  /** What is known already; 0 is nothing. */
  version: number
  year: number

  constructor({ version = 0, year = 0 }: { version?: number; year?: number } = {}) {
    this.version = version
    this.year = year
  }

  /**
   * A missing number reaches the constructor as undefined, where the default 0 takes its place.
   */
  static fromJson({ version, year }: JsonMap) {
    return new ReqCalendar({ version: toInteger(version), year: toInteger(year) })
  }

  toJson(): JsonMap {
    return { version: this.version, year: this.year }
  }
}

/** One public holiday. */
export class HolidayDays {
  static readonly typeName = 'HolidayDays'
  name = ''
  /** Midnight before the first day off. */
  start: WallTime = now()
  /** Midnight after the last one. */
  end: WallTime = now()
  /**
   * Kept as received; daysOff in calendar-info.ts counts from start, end and adjust instead.
   */
  days = 0
  /** Further days off. */
  adjust: WallTime[] = []

  static fromJson({ name, start, end, days, adjust }: JsonMap) {
    if (typeof name !== 'string') throw new TypeError('A holiday has no name')
    // A time that is present but unreadable throws here, so no half-read holiday is returned.
    const times = { start: readTime(start), end: readTime(end), adjust: toList(adjust, readTime) }
    return Object.assign(new HolidayDays(), { name, days: toInteger(days) ?? 0, ...times })
  }

  toJson(): JsonMap {
    return { name: this.name, start: this.start, end: this.end, days: this.days, adjust: this.adjust }
  }
}

/** A day that has its name in every year. */
export class MemorialCalendar {
  /**
   * Typed as string because a literal type would forbid the subclass its own name.
   */
  static readonly typeName: string = 'MemorialCalendar'
  name = ''
  icon = ''
  date = ''

  /**
   * Builds the class it is called on, so SolarTermCalendar.fromJson yields a solar term. It needs
   * its `this`: passed as a bare function it would fail, unlike HolidayDays.fromJson, which names
   * its class.
   */
  static fromJson<T extends MemorialCalendar>(this: new () => T, json: JsonMap): T {
    const day = new this()
    day.read(json)
    return day
  }

  /**
   * Subclasses extend this rather than fromJson, which calls it on the new object once the field
   * defaults are set.
   */
  read({ name, icon, date }: JsonMap) {
    Object.assign(this, { name: toText(name) ?? '', icon: toText(icon) ?? '', date: toText(date) ?? '' })
  }

  toJson(): JsonMap {
    return { name: this.name, icon: this.icon, date: this.date }
  }
}

export class SolarTermCalendar extends MemorialCalendar {
  static override readonly typeName = 'SolarTermCalendar'
  description = ''

  override read(json: JsonMap) {
    super.read(json)
    this.description = toText(json.description) ?? ''
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), description: this.description }
  }
}

/** What the server knows of one year; version 0 is nothing. */
export class CalendarResponse {
  static readonly typeName = 'CalendarResponse'
  version = 0
  year = 0
  holiday: HolidayDays[] = []
  solarTerms: SolarTermCalendar[] = []

  static fromJson({ version, year, holiday, solar_terms }: JsonMap) {
    return Object.assign(new CalendarResponse(), {
      version: toInteger(version) ?? 0,
      year: toInteger(year) ?? 0,
      holiday: toModels(holiday, HolidayDays.fromJson),
      solarTerms: toModels(solar_terms, (term) => SolarTermCalendar.fromJson(term)),
    })
  }

  toJson(): JsonMap {
    const { version, year, holiday, solarTerms } = this
    return { version, year, holiday: holiday.map((day) => day.toJson()), solar_terms: solarTerms.map((term) => term.toJson()) }
  }
}

for (const type of [ReqCalendar, HolidayDays, MemorialCalendar, SolarTermCalendar, CalendarResponse]) registerType(type)

/**
 * Null or undefined becomes the current time, while any other value must parse or it throws.
 */
function readTime(value: unknown): WallTime {
  const time = value === undefined || value === null ? now() : parseTime(value)
  if (!time) throw new TypeError(`${value} is no time`)
  return time
}
