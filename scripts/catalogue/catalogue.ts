/*
 * Puts the record types from the modules under types/ into one flat list, which is what gets
 * written as entries. Nesting exists only as ids in `children`: three groups and the type with id
 * 90 point at types that stand in the list themselves. Types with a `setting` are in the list but
 * in none of the children built here.
 */
import { Kind, type RecordType } from './record-type.ts'
import { babyTypes } from './types/baby.ts'
import { cycleTypes } from './types/cycle.ts'
import { dailyTypes } from './types/daily.ts'
import { healthTypes } from './types/health.ts'
import { pageTypes } from './types/pages.ts'
import { pregnancyTypes } from './types/pregnancy.ts'
import { voiceTypes } from './types/voice.ts'

const idsOf = (types: RecordType[]) => types.map(({ id }) => id)

/**
 * Voice types are left out, so neither id 90 nor a group lists them. A new module of types has to
 * be added here and to one of the groups below.
 */
const otherTypes = [
  ...cycleTypes,
  ...dailyTypes,
  ...healthTypes,
  ...babyTypes,
  ...pregnancyTypes,
  ...pageTypes,
]

/** The timeline leaves the types below this one to their own pages. */
const ownPages: RecordType = {
  id: 90,
  name: '分类记录',
  formName: 'voice_say',
  title: '说一句话，就记到该去的地方',
  icon: 'category',
  color: 'slate',
  children: idsOf(otherTypes.filter(({ setting }) => !setting)),
}

const group = (
  id: number,
  name: string,
  formName: string,
  icon: RecordType['icon'],
  types: RecordType[],
): RecordType => ({
  id,
  name,
  formName,
  icon,
  color: 'slate',
  kind: Kind.group,
  children: idsOf(types.filter(({ setting }) => !setting)),
})

/** In the order in which the app lists them. */
export const catalogue: RecordType[] = [
  group(1, '生活', 'group_life', 'home', [...dailyTypes, ...pageTypes]),
  group(2, '宝宝和孕期', 'group_baby', 'child_friendly', [...babyTypes, ...pregnancyTypes]),
  group(3, '健康和经期', 'group_health', 'health_and_safety', [...healthTypes, ...cycleTypes]),
  ...voiceTypes,
  ownPages,
  ...otherTypes,
]
