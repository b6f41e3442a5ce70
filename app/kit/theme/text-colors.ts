import type { Color } from '#app/base/colors.ts'

interface TextColor {
  name: string
  color: Color
}

const bright: readonly TextColor[] = [
  { name: '红色', color: 0xfff44336 },
  { name: '粉色', color: 0xffe91e63 },
  { name: '紫色', color: 0xff9c27b0 },
  { name: '深紫色', color: 0xff673ab7 },
  { name: '靛蓝色', color: 0xff3f51b5 },
  { name: '蓝色', color: 0xff2196f3 },
  { name: '浅蓝色', color: 0xff03a9f4 },
  { name: '青色', color: 0xff00bcd4 },
  { name: '蓝绿色', color: 0xff009688 },
  { name: '绿色', color: 0xff4caf50 },
  { name: '浅绿色', color: 0xff8bc34a },
  { name: '黄绿色', color: 0xffcddc39 },
  { name: '黄色', color: 0xffffeb3b },
  { name: '琥珀色', color: 0xffffc107 },
  { name: '橙色', color: 0xffff9800 },
  { name: '深橙色', color: 0xffff5722 },
  { name: '棕色', color: 0xff795548 },
]

/** What users may write with on their own cards, in the order in which it is offered. */
export const textColors: readonly TextColor[] = [
  { name: '黑色', color: 0xff000000 },
  { name: '白色', color: 0xffffffff },
  ...bright,
  { name: '灰色', color: 0xff9e9e9e },
]

/** What they may write with in their records: a page is white by day and black at night. */
export const pageTextColors: readonly TextColor[] = [...bright, { name: '蓝灰色', color: 0xff607d8b }]
