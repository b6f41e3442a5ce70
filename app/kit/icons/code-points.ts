import type { MaterialIcon } from 'material-icons'

/** Code points that records, tags and calendars carry, from an icon font with other numbers than ours. */
const glyphs: Record<number, MaterialIcon> = {
  0xe42a: 'next_week',
  0xe66a: 'today',
  0xe820: 'calendar_view_day',
  0xe821: 'calendar_view_month',
  0xe822: 'calendar_view_week',
  0xe8af: 'dashboard_customize',
  0xe8b3: 'date_range',
  0xea96: 'local_offer',
  0xec02: 'work',
  0xec16: 'event_repeat',
  0xee33: 'account_balance_wallet',
  0xeeb3: 'baby_changing_station',
  0xeedf: 'book',
  0xefe2: 'event_busy',
  0xf0d0: 'graphic_eq',
  0xf26a: 'people',
  0xf29d: 'photo_library',
  0xf37d: 'shopping_bag',
  0xf401: 'supervised_user_circle',
  0xf402: 'supervisor_account',
  0xf44a: 'timer',
  0xf06bb: 'calendar_month',
  0xf0882: 'groups',
  0xf089f: 'monitor_heart',
}

/** The text that the icon font turns into the picture. */
export const glyphOf = (codePoint: number): string => glyphs[codePoint] ?? String.fromCodePoint(codePoint)
