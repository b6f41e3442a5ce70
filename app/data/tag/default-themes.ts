import type { Color } from '#app/base/colors.ts'
import { ThemesTemplate } from './tag-topic.ts'

interface DefaultTheme {
  name: string
  uuid: number
  /** A code point of the icon font. */
  emoji: string
  color: Color
}

/** They have the same uuid in every calendar and on every phone. */
export const defaultThemes: readonly DefaultTheme[] = [
  { name: '日记', uuid: 2222222201, emoji: '61151', color: 0xff66bb6a },
  { name: '照片', uuid: 2222222202, emoji: '62109', color: 0xffab47bc },
  { name: '记账', uuid: 2222222203, emoji: '60979', color: 0xffffa726 },
  { name: '数图', uuid: 2222222204, emoji: '61648', color: 0xff42a5f5 },
  { name: '倒计时', uuid: 2222222205, emoji: '62538', color: 0xffec407a },
  { name: '物品故事', uuid: 2222222206, emoji: '62333', color: 0xff8d6e63 },
]

/** The pages that every calendar has and nobody can remove, in their first order. */
export const builtInPages: readonly string[] = ['数图', '日记', '照片', '记账', '倒计时']

const templates: Record<string, ThemesTemplate> = {
  日记: ThemesTemplate.diary,
  照片: ThemesTemplate.gallery,
  记账: ThemesTemplate.accounting,
  标签: ThemesTemplate.tags,
  数图: ThemesTemplate.digiGraph,
  倒计时: ThemesTemplate.countDown,
  物品故事: ThemesTemplate.itemStore,
  物念集: ThemesTemplate.itemStore,
}

export const getDefaultPageTemplate = (name: string) => templates[name] ?? ThemesTemplate.tags
