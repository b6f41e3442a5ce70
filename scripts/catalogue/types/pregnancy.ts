/*
 * Describes the pregnancy type and its two children, 81 and 82, as plain data without forms. Their
 * icons are asset paths, which iconText passes on unchanged instead of looking up a code point.
 */
import type { RecordType } from '../record-type.ts'

export const pregnancyTypes: RecordType[] = [
  {
    id: 80,
    name: '孕期',
    formName: 'pregnant',
    title: '数胎动、记宫缩、估体重',
    icon: 'assets/svg/pregnant.svg',
    color: 'violet',
    children: [81, 82],
    tool: { title: '孕期', route: '/home/pregnant', isSuggested: true },
  },
  {
    id: 81,
    name: '胎动计数',
    formName: 'fetalMovementCounting',
    title: '每天同一时间数一小时',
    icon: 'assets/svg/baby_record.svg',
    color: 'violet',
    unit: '次',
  },
  {
    id: 82,
    name: '宫缩记录',
    formName: 'uterineContraction',
    title: '每次多久，间隔多久',
    icon: 'assets/svg/heart.svg',
    color: 'coral',
  },
]
