import { weekString } from '#app/base/date-texts.ts'
import { monthDayOf } from '#app/base/day-numbers.ts'
import { today, type Day, type WallTime } from '#app/base/time.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import { BaseController } from '#app/kit/controller.ts'
import { patternOf, writePattern, type RepeatPattern } from './repeat-pattern.ts'

export interface RepeatOption {
  id: string
  label: string
  unit: RepeatUnit
}

/** What repeats: the event's date, and the rule it has so far. */
export interface RepeatAim {
  aim: WallTime | Day
  rule: RepeatAttribute
}

/** Chooses how an event comes again. It works on a copy of the rule. */
export class RemindRepeatDialogController extends BaseController<RepeatAim> {
  aimDateTime: WallTime | Day = today()
  repeatAttribute = new RepeatAttribute()
  options: RepeatOption[] = []
  selectedOption?: RepeatOption

  override onInit() {
    this.initFromRepeatAttribute(this.argv.rule, this.argv.aim)
  }

  initFromRepeatAttribute(rule: RepeatAttribute, aim: WallTime | Day) {
    this.aimDateTime = aim
    this.repeatAttribute = rule.copy()
    this.options = optionsFor(aim)
    this.selectedOption = this.options.find(({ unit }) => unit === rule.unit && unit !== RepeatUnit.custom)
  }

  /** A preset stands for itself: once in each unit, on the event's own date. */
  selectOption(option: RepeatOption) {
    const fresh = patternOf(new RepeatAttribute(), this.aimDateTime)
    const { skipHolidays, skipWeekends } = this.pattern
    this.selectedOption = option
    writePattern(this.repeatAttribute, { ...fresh, customUnit: option.unit, skipHolidays, skipWeekends })
  }

  /** For the editor of patterns, which gives it back with `usePattern` or not at all. */
  get pattern(): RepeatPattern {
    return patternOf(this.repeatAttribute, this.aimDateTime)
  }

  usePattern(pattern: RepeatPattern) {
    return writePattern(this.repeatAttribute, pattern)
  }
}

function optionsFor(aim: WallTime | Day): RepeatOption[] {
  const { month, day } = monthDayOf(aim)
  return [
    { id: 'none', label: '无', unit: RepeatUnit.none },
    { id: 'daily', label: '每天', unit: RepeatUnit.day },
    { id: 'weekly', label: `每周${weekString(aim)}`, unit: RepeatUnit.week },
    { id: 'monthly', label: `每月${day}日`, unit: RepeatUnit.month },
    { id: 'yearly', label: `每年${month}月${day}日`, unit: RepeatUnit.year },
    { id: 'workday', label: '工作日（周一至周五）', unit: RepeatUnit.workDay },
    { id: 'statutory_workday', label: '法定工作日', unit: RepeatUnit.statutoryWorkDay },
    { id: 'ebbinghaus', label: '艾宾浩斯记忆法', unit: RepeatUnit.ebbinghaus },
    { id: 'custom', label: '自定义重复', unit: RepeatUnit.custom },
  ]
}
