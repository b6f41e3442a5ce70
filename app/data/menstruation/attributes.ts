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
  /** Numbers of the photos that were put into the record after it was written. */
  addedPhotos: 'addedPhotos',
} as const
export type DbMenstruationAttributes = EnumOf<typeof DbMenstruationAttributes>
