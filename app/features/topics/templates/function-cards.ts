/*
 * Holds the fixed table of what is shown for each template, with the flags that steer how a topic
 * is made from it. A card is looked up by its template, and the list for new topics is filtered
 * from the table once, when the module loads.
 */
import { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import { assets, type Asset } from '#app/kit/assets.ts'

/** What the user reads about a template before he chooses it. */
export interface FunctionCardInfo {
  template: ThemesTemplate
  /**
   * Becomes the topic's name if none was typed and requiresName is false, with a number behind it
   * if it is taken.
   */
  title: string
  description: string
  tip: string
  emoji: string
  /** By day and at night; countdowns show themselves. */
  pictures?: readonly [Asset, Asset]
  /** The title isn't a name for the topic. */
  requiresName: boolean
  /** Can be chosen for new topics. */
  selectable: boolean
  /**
   * False for the diary alone.
   */
  usesKeywords: boolean
}

/**
 * Pairs for the cards' pictures, where the day's comes first and the night's second.
 */
const { tags, tags_dark, gallery, gallery_dark, diary, diary_dark, accounting, accounting_dark } = assets.templates

/**
 * The selectable cards keep this order. Those that can't be chosen must stand here too, because
 * cardOf has to find them.
 */
const cards: readonly FunctionCardInfo[] = [
  {
    template: ThemesTemplate.countDown,
    title: '倒计时',
    description: '记录美好期待，为每个特殊时刻倒数',
    tip: '可创建多个倒计时，如工作、家庭等',
    emoji: '🗓️',
    requiresName: false,
    selectable: true,
    usesKeywords: true,
  },
  {
    template: ThemesTemplate.itemStore,
    title: '物念集',
    description: '记录物品清单，轻松管理生活物品',
    tip: '可创建多个物品清单，如购物清单、旅行物品等',
    emoji: '📦',
    requiresName: true,
    selectable: false,
    usesKeywords: true,
  },
  {
    template: ThemesTemplate.tags,
    title: '标签整理',
    description: '用标签整理生活，让回忆更有条理',
    tip: '可创建多个标签集，如护肤心得、学习笔记、旅行地点等',
    emoji: '🏷️',
    pictures: [tags, tags_dark],
    requiresName: true,
    selectable: true,
    usesKeywords: true,
  },
  {
    template: ThemesTemplate.gallery,
    title: '照片集',
    description: '珍藏每个精彩瞬间，让照片讲述你的故事',
    tip: '可创建多个相册，如美妆日常、美食收集、旅行记录等',
    emoji: '📸',
    pictures: [gallery, gallery_dark],
    requiresName: true,
    selectable: true,
    usesKeywords: true,
  },
  {
    template: ThemesTemplate.digiGraph,
    title: '数据图表',
    description: '用数据可视化，让生活变化一目了然',
    tip: '可创建多个图表，如体重记录、学习时长、情绪变化等',
    emoji: '📊',
    requiresName: true,
    selectable: false,
    usesKeywords: true,
  },
  {
    template: ThemesTemplate.diary,
    title: '日记本',
    description: '记录每日点滴，留住生活中的温暖时光',
    tip: '可创建多个日记本，如心情日记、感恩日记、梦境记录等',
    emoji: '📔',
    pictures: [diary, diary_dark],
    requiresName: true,
    selectable: true,
    usesKeywords: false,
  },
  {
    template: ThemesTemplate.accounting,
    title: '记账本',
    description: '轻松管理日常支出，让理财更加简单明了',
    tip: '可创建多个账本，如日常开销、旅行预算、购物清单等',
    emoji: '💰',
    pictures: [accounting, accounting_dark],
    requiresName: false,
    selectable: true,
    usesKeywords: true,
  },
]

/**
 * Relies on a card for each template: one without would give undefined despite the type, and
 * destructuring it would throw.
 */
export const cardOf = (template: ThemesTemplate) => cards.find((card) => card.template === template)!

/** Those that the user can choose from. */
export const selectableCards = cards.filter(({ selectable }) => selectable)
