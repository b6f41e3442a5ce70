import type { EnumOf } from '#app/base/enums.ts'

/** Record types that code refers to by their form. */
export const DbAppsFormName = {
  uterineContraction: 'uterineContraction',
  fetalMovementCounting: 'fetalMovementCounting',
  voiceRecordImage: 'voice_record_image',
  voiceRecordVideo: 'voice_record_video',
  accountingIncome: 'accounting_income',
  accountingExpense: 'accounting_expense',
} as const
export type DbAppsFormName = EnumOf<typeof DbAppsFormName>
