import type { EnumOf } from '#app/base/enums.ts'

/** What a tag is used for. Features have further types of their own, such as "expense". */
export const DbTagType = {
  fixedTheme: 'fixed',
  systemType: 'system_type',
  systemNewCreate: 'system_new_create',
  diaryGenerate: 'diaryGenerate',
  task: 'task',
  statistics: 'statistics',
  countdownDays: 'countdownDays',
  defaultData: 'default_data',
  /** Who is on the birthday photos, such as 奶奶. */
  birthdayRecord: 'birthdayRecord',
  userTheme: 'userTheme',
  userTags: 'userTags',
  childrenFood: 'childrenFood',
  voiceRecord: 'voiceRecord',
  /** Groups photos. */
  photo: 'photo',
  /** A year of the calendar's album. */
  photoYearTag: 'photoYearTag',
} as const
export type DbTagType = EnumOf<typeof DbTagType>

export const DbTagAttribute = {
  /** A key of the user's settings, not of tags. */
  isFollowUpEvent: 'is_follow_up_event',
  uniqueId: 'unique_id',
  isAll: 'is_all',
  background: 'background',
  color: 'color',
  emoji: 'emoji',
  isChangeTemplate: 'is_change_template',
  isDefaultTheme: 'is_default_theme',
  display: 'display',
} as const
export type DbTagAttribute = EnumOf<typeof DbTagAttribute>
