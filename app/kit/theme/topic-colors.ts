import type { Color } from '#app/base/colors.ts'

/** What a topic may look like, in the order in which it is offered. */
export const topicColors: readonly { name: string; color: Color }[] = [
  { name: '粉色', color: 0xffff85a2 },
  { name: '天蓝色', color: 0xff7eb6ff },
  { name: '橘色', color: 0xffffa95b },
  { name: '紫色', color: 0xffb28dff },
  { name: '薄荷色', color: 0xff5bd8a6 },
  { name: '红色', color: 0xffff7285 },
  { name: '湖蓝色', color: 0xff84d9d9 },
  { name: '黄色', color: 0xffffd766 },
]
