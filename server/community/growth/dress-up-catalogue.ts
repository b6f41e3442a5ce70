/*
 * Lists what users can dress up with, sorted into categories, and answers which item an id means
 * and which user attribute it sets. Items take their picture from a decoration, a background or an
 * asset of the app, with display settings appended as a query. The recommended category repeats
 * items found by id in the others, so it is built after them and shares their objects. It has no
 * attribute of its own, which is why attributeOf searches the real categories and not the whole
 * catalogue.
 */
import { decorationPath } from './decorations.ts'

interface Item {
  id: string
  name: string
  /** Shown in the catalogue, and worn unless `worn` says otherwise. */
  picture: string
  /**
   * Unset means that the picture is worn. An empty text is a value of its own and must not be
   * treated as unset.
   */
  worn?: string
  /** How the user's own picture is cut, which takes the place of this one. */
  upload?: object
}

/**
 * An item sets the attribute named by attribute_key, which can differ from the id: the category
 * home sets home_background.
 */
interface Category {
  id: string
  name: string
  icon: string
  color: string
  attribute_key: string
  items: Item[]
}

/**
 * The id doubles as the name of the drawing, so an item made here needs a drawing with exactly
 * that name. The settings are appended unchanged and have to bring their own question mark.
 */
const item = (id: string, name: string, settings = ''): Item => ({ id, name, picture: decorationPath(id) + settings })
/**
 * For taking something off: the catalogue shows the crossed-out sign, and an empty value is worn.
 * The id has no drawing of its own.
 */
const without = (id: string, name: string): Item => ({ id, name, picture: decorationPath('none'), worn: '' })

/** How phones stretch a bubble, in their own pixels: a third of the picture's. */
const bubble = '?center_slice.ltrb=40,30,80,50&content_padding=18,14,24,6&min_height=74'
const corner = '?scale=3&position=0,-8,0,0'
/**
 * Also appended to users' own home pictures, so these are shown like the hills.
 */
export const calm = '?alpha=0.6&pulseMin=0.95&pulseMax=0.05'
/**
 * The number picks the background file and becomes part of the id, so 6 gives hills_6, the id by
 * which the recommended items name it.
 */
const hills = (number: number, name: string): Item => ({ id: `hills_${number}`, name, picture: `/mstatic/background/${number}.svg${calm}` })

/**
 * The ids have to be unique across the categories, because lookups go by id alone and stop at the
 * first match.
 */
const categories: Category[] = [
  {
    id: 'comment_bubble',
    name: '评论气泡',
    icon: '💬',
    color: '#FF42A5F5',
    attribute_key: 'comment_bubble',
    items: [
      { ...item('bubble_plain', '默认气泡', bubble), worn: '' },
      item('bubble_hearts', '粉色心情', bubble),
      item('bubble_leaves', '叶子信笺', bubble),
      item('bubble_stars', '晚安星空', bubble),
    ],
  },
  {
    id: 'avatar_frame',
    name: '头像框',
    icon: '🌿',
    color: '#FFF06292',
    attribute_key: 'avatar_frame',
    items: [
      without('frame_none', '不戴头像框'),
      item('frame_leaves', '绿叶环'),
      item('frame_hearts', '小心心'),
      item('frame_stars', '星星点点'),
      item('frame_flowers', '花满头'),
      item('frame_ears', '小熊耳朵'),
    ],
  },
  {
    id: 'comment_background',
    name: '评论背景',
    icon: '🎀',
    color: '#FFAB47BC',
    attribute_key: 'comment_background',
    items: [
      without('corner_none', '不用背景'),
      item('corner_flowers', '一角花开', corner),
      item('corner_leaves', '枝叶相伴', corner),
      item('corner_stars', '满天星', corner),
    ],
  },
  {
    id: 'home',
    name: '首页背景',
    icon: '🏡',
    color: '#FFFFA726',
    attribute_key: 'home_background',
    items: [
      { id: 'home_standard', name: '默认背景', picture: '/assets/duskleaf/home_background.svg', worn: '' },
      { ...without('home_none', '不用背景'), worn: 'empty' },
      hills(6, '晨光'),
      hills(2, '草坡'),
      hills(5, '晚霞'),
      { id: 'home_own', name: '自己的照片', picture: decorationPath('own'), upload: { needCrop: true, aspectRatio: 0.5 } },
    ],
  },
  {
    id: 'diary_background',
    name: '日记背景',
    icon: '📔',
    color: '#FF66BB6A',
    attribute_key: 'diary_background',
    items: [
      { id: 'paper_standard', name: '默认背景', picture: '/assets/duskleaf/diary_day_background.svg', worn: '' },
      item('paper_leaves', '青草香'),
      item('paper_stars', '星星纸'),
      item('paper_flowers', '花笺'),
    ],
  },
]

/**
 * Typed as if it found something for any id, though an unknown one gives undefined. Check the id
 * with attributeOf first, as applyDressUp does.
 */
export const itemNamed = (id: string) => categories.flatMap(({ items }) => items).find((item) => item.id === id)!

/** Phones show the first one large. */
const recommended: Category = {
  id: 'recommended',
  name: '推荐',
  icon: '🔥',
  color: '#FFFF7043',
  attribute_key: '',
  items: ['corner_flowers', 'frame_flowers', 'hills_6', 'frame_leaves', 'hills_2', 'frame_hearts', 'frame_stars', 'frame_ears'].map(itemNamed),
}

/** As phones show it. */
export const catalogue = [recommended, ...categories]

/** An item belongs to one category, wherever it is shown. */
export const attributeOf = (id: string) => categories.find(({ items }) => items.some((item) => item.id === id))?.attribute_key
