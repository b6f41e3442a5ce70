/*
 * Turns a repeat rule into reminder options that can be ticked, and the ticks back into a rule.
 * The rule is copied on entry, and from then on the choice lives in the option list until the
 * result is asked for. Changes to the list replace it as a whole and pass through one setter,
 * which keeps "无" in step with the rest.
 */
import type { TimeOfDay } from '#app/base/time-of-day.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { BaseController } from '#app/kit/controller.ts'
import { builtInOptions, daysAhead, isCustom, isNone, weeksAhead, withRule, type RemindOption } from './remind-option.ts'

/** Chooses when one is reminded of an event. It works on a copy of the rule. */
export class RemindDialogController extends BaseController<RepeatAttribute> {
  repeatAttribute = new RepeatAttribute()
  continuousRemind = false
  options: readonly RemindOption[] = builtInOptions

  override onInit() {
    this.initFromRepeatAttribute(this.argv)
  }

  initFromRepeatAttribute(rule: RepeatAttribute) {
    this.repeatAttribute = rule.copy()
    this.continuousRemind = rule.continuousReminder ?? false
    this.setOptions(withRule(rule.advanceRemindTime, rule.specificRemindTimes, rule.getEventTime()))
  }

  toggleOption(option: RemindOption) {
    // Compared by identity, so the option must come from the current list; an object from before
    // the last change would match nothing.
    const toggled = this.options.map((one) => (one === option ? { ...one, selected: !one.selected } : one))
    // Pressing "无" clears every tick, and `setOptions` then ticks "无" itself, even if it was
    // ticked before.
    this.setOptions(isNone(option) ? this.options.map((one) => ({ ...one, selected: false })) : toggled)
  }

  addCustomRemind(unit: 'week' | 'day', count: number, time: TimeOfDay) {
    const option = { ...(unit === 'week' ? weeksAhead(count, time) : daysAhead(count, time)), selected: true }
    // Equal reminders have equal ids: one day ahead at 9:00 is 33 hours, `false_118800000`, and
    // finds the built-in option instead of adding a twin.
    const known = this.options.find(({ id }) => id === option.id)
    // One that is ticked already stays so; toggling it would take the tick away.
    if (known) return known.selected || this.toggleOption(known)
    // A new option goes right before "自定义", so several stand in the order in which they were
    // added.
    this.setOptions(this.options.flatMap((one) => (isCustom(one) ? [option, one] : one)))
  }

  updateContinuousRemind(isContinuous: boolean) {
    this.continuousRemind = isContinuous
  }

  /**
   * Advances are written as durations, reminders on the day as times of day. The working copy
   * itself is returned, so a later call rewrites what an earlier one gave.
   */
  getResult(): RepeatAttribute {
    const chosen = this.options.filter((option) => option.selected && !isNone(option))
    return Object.assign(this.repeatAttribute, {
      continuousReminder: this.continuousRemind,
      advanceRemindTime: chosen.filter(({ isDayZero }) => !isDayZero).map(({ duration }) => duration),
      specificRemindTimes: chosen.filter(({ isDayZero }) => isDayZero).map(({ timeOfDay }) => timeOfDay),
    })
  }

  /** "无" is ticked exactly when nothing else is. */
  private setOptions(options: readonly RemindOption[]) {
    // The tick of "无" is left out of the count, or it would untick itself.
    const isEmpty = !options.some((option) => option.selected && !isNone(option))
    this.options = options.map((option) => (isNone(option) ? { ...option, selected: isEmpty } : option))
  }
}
