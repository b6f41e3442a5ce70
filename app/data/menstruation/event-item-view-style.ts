import type { EnumOf } from '#app/base/enums.ts'

/** How a record's card is laid out. The user's choice for the timeline is stored under its name. */
export const EventItemViewStyle = {
  photoAndText: 'photoAndText',
  pin: 'pin',
  normal: 'normal',
  search: 'search',
  note: 'note',
  none: 'none',
} as const
export type EventItemViewStyle = EnumOf<typeof EventItemViewStyle>
