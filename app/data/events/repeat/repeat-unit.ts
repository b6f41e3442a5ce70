/*
 * Names the units in which a rule can repeat, as constant texts with a type of the same name.
 */
import type { EnumOf } from '#app/base/enums.ts'

export const RepeatUnit = {
  none: 'none',
  hour: 'hour',
  minute: 'minute',
  day: 'day',
  week: 'week',
  month: 'month',
  year: 'year',
  workDay: 'workDay',
  ebbinghaus: 'ebbinghaus',
  statutoryWorkDay: 'statutoryWorkDay',
  custom: 'custom',
} as const
export type RepeatUnit = EnumOf<typeof RepeatUnit>
