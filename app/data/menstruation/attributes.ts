import type { EnumOf } from '#app/base/enums.ts'

/** Attribute keys of records, beside those that all kinds of rows have. */
export const DbMenstruationAttributes = {
  todayTaskId: 'todayTaskId',
  isGptQueuing: 'isGptQueuing',
  gptQueuingPosition: 'gptQueuingPosition',
  cancelGptRequest: 'cancelGptRequest',
  remark: 'remark',
  isNeedAIAnalysis: 'isNeedAIAnalysis',
  isSkipGptRequest: 'skipGptRequest',
  /** A search word rather than a key. */
  otherEvent: 'otherEvent',
  gptAnalyzeResults: 'GptAnalyzeResults',
  icon: 'icon',
  /** Of an entry of the account book that this phone has deleted with the record that it was made of. */
  isDeletedWithRecord: 'deletedWithRecord',
  /** How often each photo was put in or taken out since the record was written. */
  photoChanges: 'photoChanges',
} as const
export type DbMenstruationAttributes = EnumOf<typeof DbMenstruationAttributes>

/** Among the index words of a record whose timer runs. */
export const timerMark = 'timer_active'
