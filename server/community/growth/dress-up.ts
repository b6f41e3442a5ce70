import { changeUserAttribute } from '../../accounts/users.ts'
import { longestAddress } from '../../limits.ts'
import { refuseUnless } from '../../refusal.ts'
import type { Connection } from '../../socket/connection.ts'
import { decorationPath } from './decorations.ts'
import { tellCard } from './rewards.ts'

interface Item {
  id: string
  name: string
  /** Shown in the catalogue, and worn unless `worn` says otherwise. */
  picture: string
  worn?: string
  /** How the user's own picture is cut, which takes the place of this one. */
  upload?: object
}

interface Category {
  id: string
  name: string
  icon: string
  color: string
  attribute_key: string
  items: Item[]
}

const item = (id: string, name: string, settings = ''): Item => ({ id, name, picture: decorationPath(id) + settings })
const without = (id: string, name: string): Item => ({ id, name, picture: decorationPath('none'), worn: '' })

/** How phones stretch a bubble, in their own pixels: a third of the picture's. */
const bubble = '?center_slice.ltrb=40,30,80,50&content_padding=18,14,24,6&min_height=74'
const corner = '?scale=3&position=0,-8,0,0'
const calm = '?alpha=0.6&pulseMin=0.95&pulseMax=0.05'
const hills = (number: number, name: string): Item => ({ id: `hills_${number}`, name, picture: `/mstatic/background/${number}.svg${calm}` })

const categories: Category[] = [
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
    items: [without('diary_none', '不用背景'), hills(3, '山间'), hills(4, '暮色')],
  },
]

export const listDressUp = ({ origin }: Connection) => ({
  category: categories.map(({ items, ...category }) => ({
    ...category,
    items: items.map(({ id, name, picture, upload }) => ({
      id,
      name,
      image_url: origin + picture,
      attribute: JSON.stringify(upload ? { UploadConfig: upload } : {}),
    })),
  })),
})

export interface Choice {
  dress_up_id: string
  custom_value?: string
}

/** An item belongs to one category, wherever it was shown. */
export function applyDressUp({ server, userId, origin }: Connection, { dress_up_id, custom_value = '' }: Choice) {
  const category = categories.find(({ items }) => items.some(({ id }) => id === dress_up_id))
  const item = category?.items.find(({ id }) => id === dress_up_id)
  refuseUnless(category && item, '没有这件装扮')
  const worn = item.upload ? ownPicture(custom_value) : (item.worn ?? origin + item.picture)
  changeUserAttribute(server, userId, { [category.attribute_key]: worn })
  return tellCard(server, userId)
}

function ownPicture(address: string) {
  refuseUnless(/^https?:\/\//.test(address) && address.length <= longestAddress, '图片地址错误')
  return address + (address.includes('?') ? calm.replace('?', '&') : calm)
}
