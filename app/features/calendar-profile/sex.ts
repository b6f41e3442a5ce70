/*
 * Translates between the short form of a child's sex and the words shown for it.
 */
import { showActionSheet } from '#app/kit/pickers/pickers.ts'

const sexes = { 男孩: '男', 女孩: '女' } as const

/**
 * An empty value passes through; anything else but 男 reads as 女孩.
 */
export const sexTitle = (sex?: string) => sex && (sex === '男' ? '男孩' : '女孩')

export async function pickSex() {
  const title = await showActionSheet(['男孩', '女孩'])
  return title && sexes[title]
}
