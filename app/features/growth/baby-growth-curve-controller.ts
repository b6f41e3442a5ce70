/*
 * Follows a child's height and weight records live and prepares them for a chart: bars for the
 * measured values, lines for the standards and a rating for each record. Bars and lines meet by
 * their labels, so both must name an age in the same way.
 */
import { getAgeYear, getDisplayAge } from '#app/base/ages.ts'
import type { WallTime } from '#app/base/time.ts'
import { rateGrowth } from '#app/data/growth/rating.ts'
import { growthAge, growthReferences, labelOfAge, type GrowthMeasure } from '#app/data/growth/reference.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { formRecords } from '#app/services/records/day-view.ts'

const measures: GrowthMeasure[] = ['height', 'weight']

/** A child's heights and weights beside the growth standards. */
export class BabyGrowthCurveController extends BaseController {
  /** The earliest first. */
  records: DbMenstruation[] = []

  override onInit() {
    // The ascending order matters beyond this list: the bars take their order from it.
    this.own(formRecords(this.currentCalendar, measures).sort('date').live((records) => (this.records = records)))
  }

  get card() {
    return this.currentCalendar.getBabyCard()
  }

  ratingOf(record: DbMenstruation) {
    const measure = record.formName as GrowthMeasure
    return rateGrowth(this.card, { measure, value: record.getFormContext().getNum(), date: record.getDate() })
  }

  /** In weeks up to the 13th, then in months; at two years a child stands. */
  linesOf(measure: GrowthMeasure) {
    // Weeks are all kept, and months start at 3, where the weeks end, so the early months don't
    // appear twice.
    const all = growthReferences(measure, this.card.babySex).filter(({ unit, age }) => unit === '周' || age >= 3)
    // Of two references with one label the later stays, in the place of the first.
    const references = [...new Map(all.map((reference) => [reference.label, reference])).values()]
    // Two lines, the upper at one deviation above the middle and the lower at three below.
    return [1, -3].map((deviations) => references.map((reference) => ({ label: reference.label, value: reference.at(deviations) })))
  }

  /** The highest value of each age. */
  barsOf(measure: GrowthMeasure) {
    const { babyBirthday } = this.card
    // Without a birthday no age can be told, so there are no bars.
    if (!babyBirthday) return []
    const measured = this.records
      .filter(({ formName }) => formName === measure)
      .map((record) => ({ label: ageLabel(babyBirthday, record.getDate()), value: record.getFormContext().getNum() ?? 0 }))
      .filter(({ value }) => value > 0)
    // Groups keep the order in which their labels first appear, thus by age. Weights of 3.3 and
    // 3.2 in week 0 become one bar of 3.3.
    return [...Map.groupBy(measured, ({ label }) => label)].map(([label, same]) => {
      return { label, value: Math.max(...same.map(({ value }) => value)) }
    })
  }
}

function ageLabel(birthday: WallTime, date: WallTime) {
  // Under five the label is that of the standards, so the bar falls on their lines. From five on
  // it is spelled out: born on 31 January 2020, a child measured on 3 April 2025 is 5 years, 2
  // months and 3 days old.
  if (getAgeYear(birthday, date) < 5) return labelOfAge(growthAge(birthday, date))
  const { years, months, days } = getDisplayAge(birthday, date)
  // In one line it would cover the next bar's.
  return `${years} 岁\n${months}个月\n${days} 天`
}
