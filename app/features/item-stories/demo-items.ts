/*
 * Holds four finished example things for the list to show, sort and filter. The first image of
 * each is its cover, and the dates are written year first, so that comparing them as text puts
 * them in order of time. The four sources and nine tags all differ, which together with 全部 makes
 * fourteen filters.
 */
import { assets } from '#app/kit/assets.ts'
import type { ItemStory } from './item-story.ts'

const { bear, birthday, postcard, cup, graduation } = assets.stories

export const demoItems: ItemStory[] = [
  {
    name: '生日熊玩偶',
    images: [bear.url, birthday.url],
    acquiredDate: '2023-05-20',
    source: '好友赠送',
    description: '这是我20岁生日时收到的礼物，是我最喜欢的小熊造型。',
    tags: ['珍贵回忆', '生日礼物', '特别喜爱'],
    relatedPerson: '闺蜜阿宁',
    acquiredPlace: '上海市',
    entries: [],
  },
  {
    name: '旅行明信片',
    images: [postcard.url],
    acquiredDate: '2022-08-15',
    source: '旅行纪念',
    description: '日本旅行时买的明信片，记录了美好的旅行回忆。',
    tags: ['旅行收藏', '美好回忆'],
    relatedPerson: '自己',
    acquiredPlace: '京都',
    entries: [],
  },
  {
    name: '手工陶瓷杯',
    images: [cup.url],
    acquiredDate: '2023-10-01',
    source: '自己购买',
    description: '逛集市时看到的手工陶瓷杯，每天都在使用。',
    tags: ['日常使用', '手工艺品'],
    relatedPerson: '自己',
    acquiredPlace: '杭州',
    entries: [],
  },
  {
    name: '毕业礼物',
    images: [graduation.url],
    acquiredDate: '2022-06-30',
    source: '同学赠送',
    description: '大学毕业时收到的礼物，承载了同窗四年的友谊。',
    tags: ['纪念意义', '珍贵友情'],
    relatedPerson: '大学同学们',
    acquiredPlace: '学校',
    entries: [],
  },
]
