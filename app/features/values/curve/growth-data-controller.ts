import { toDecimalText } from '#app/base/numbers.ts'
import { isToday } from '#app/base/time.ts'
import { readTyped } from '#app/base/typed-numbers.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { tagNamed } from '#app/data/tag/calendar-tags.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import { askForText } from '#app/kit/dialog/dialog.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { growthTextsOf } from './growth-data-model.ts'
import { loadSeries, type TimeSeriesData } from './time-series.ts'

export interface Measured {
  name: string
  /** Without it the tag is looked for by its name. */
  tag?: DbTags
}

const alwaysMeasured = ['体重', '身高']

/** Follows the numbers of one tag, from the first to the latest, on the way to a target. */
export class GrowthDataController extends BaseController<Measured> {
  series: readonly TimeSeriesData[] = []
  loading!: FollowedRows
  /** What was typed last, also when it was given up. */
  private typedTarget = ''

  override onInit() {
    const { argv, currentCalendar } = this
    const load = () => loadSeries(currentCalendar, argv.name)
    this.loading = this.own(new FollowedRows(() => liveQuery([dbMenstruations], load, (series) => (this.series = series))))
  }

  /** One that is only named may still be on its way to this phone, and what is private has none. */
  get tag() {
    return this.argv.tag ?? tagNamed(this.currentCalendar.uuid, this.argv.name)
  }

  /** What numbers were written under can be followed, also before its tag says so. */
  get isMeasured() {
    const { tag, argv, series } = this
    if (tag && alwaysMeasured.includes(argv.name)) return true
    return !tag?.containsKey(DbTagType.statistics) && (tag?.isTypeSupport() || series.length > 0)
  }

  get texts() {
    return growthTextsOf(this.tag)
  }

  get latest() {
    return this.series.at(-1)
  }

  get unit() {
    return this.latest?.unit ?? ''
  }

  get latestLabel() {
    const { latest } = this
    return latest && `${isToday(latest.date) ? '今日' : '最近'}${this.argv.name}`
  }

  /** All phones of the family have the same. */
  get target() {
    return this.currentCalendar.getTargetValue(this.targetKey)
  }

  /** How much lies between the first value and the target, or how far the latest is beyond it. */
  get result() {
    const { target, latest, series, texts } = this
    const { positiveTemplate, negativeTemplate, achievedTemplate, exceededTemplate } = texts
    if (!positiveTemplate || !negativeTemplate || target === undefined || !latest) return undefined
    const way = target - series[0]!.value
    if (latest.value > target) return { text: exceededTemplate, amount: latest.value - target }
    return { text: way > 0 ? positiveTemplate : way < 0 ? negativeTemplate : achievedTemplate, amount: Math.abs(way) }
  }

  labelOf(template = '') {
    return template.replaceAll('{key}', this.argv.name)
  }

  async showTargetDialog() {
    const { target = 0, argv } = this
    const stored = target > 0 ? toDecimalText(target) : ''
    const text = await askForText(`设置${argv.name}目标值`, {
      hint: `请输入目标${argv.name}`,
      initialText: stored || this.typedTarget,
      isOptional: true,
      inputMode: 'decimal',
      hear: (text) => (this.typedTarget = text),
    })
    if (text !== undefined && text !== stored) await this.setTarget(text)
  }

  /** Nothing takes the target away; what is no number changes nothing. */
  private async setTarget(text: string) {
    const { currentCalendar: calendar, targetKey } = this
    const target = readTyped(text)
    if (target !== undefined) await saveChange(calendar, () => calendar.setTargetValue(targetKey, target))
    else if (!text) await saveChange(calendar, () => calendar.removeTargetValue(targetKey))
  }

  private get targetKey() {
    return this.tag?.getUniqueId() ?? this.argv.name
  }
}
