import type { EnumOf } from '#app/base/enums.ts'

/** Attribute keys of all kinds of records. Keys with "_index" are search words, too. */
export const DbAttributes = {
  pageParentId: 'page_parent_id_index',
  images: 'image',
  link: 'link',
  avatarFrame: 'avatar_frame',
  commentBackground: 'comment_background',
  commentBubble: 'comment_bubble',
  homeBackground: 'home_background',
  diaryBackground: 'diary_background',
  isTop: 'is_top_index',
  commentCount: 'comment_count',
  isCard: 'is_card',
  city: 'city',
  introduction: 'introduction',
  visitorCount: 'visitorCount',
  parentId: 'parent_id_index',
  /** The physical tag that leads to a record. */
  nfcId: 'nfc_id',
} as const
export type DbAttributes = EnumOf<typeof DbAttributes>

/** The search word of a record that is bound to an NFC tag. */
export const getNfcId = (tagId: string) => `${DbAttributes.nfcId}:${tagId}`
