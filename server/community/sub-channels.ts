import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { channelSince, isChannel } from './channels.ts'

interface Topic {
  title: string
  sub_title?: string
  /** A code point of the phones' icon font. */
  icon: number
  child?: Topic[]
}

/** By channel. Those with further ones below them are their heading. */
const topics: Record<number, Topic[]> = {
  1: [
    { title: '此刻的心情', sub_title: '一句话，一张照片', icon: 0xe66a },
    {
      title: '说给自己',
      icon: 0xeedf,
      child: [
        { title: '今天的小确幸', sub_title: '再小也算', icon: 0xe8b3 },
        { title: '给明天的信', sub_title: '写给还没醒来的自己', icon: 0xe42a },
      ],
    },
  ],
  2: [
    { title: '第一次', sub_title: '翻身、走路、自己吃面', icon: 0xeeb3 },
    {
      title: '带娃路上',
      icon: 0xf0882,
      child: [
        { title: '睡前故事', sub_title: '讲故事的人先睡着了', icon: 0xeedf },
        { title: '周末去哪儿', sub_title: '近一点，也很好', icon: 0xe8b3 },
      ],
    },
  ],
  3: [
    { title: '今天吃什么', sub_title: '做给家里人的一顿饭', icon: 0xf37d },
    { title: '窗外', sub_title: '云、猫和路过的人', icon: 0xf29d },
  ],
}

export function getSubChannels({ detail }: Call) {
  const channelId = Number(detail)
  refuseUnless(isChannel(channelId), '没有这个频道')
  return topics[channelId]!.map((topic, index) => toWire(topic, { channelId, parentId: 0, place: index + 1 }))
}

interface Place {
  channelId: number
  parentId: number
  /** Among its neighbours, from 1. */
  place: number
}

function toWire({ sub_title = '', child = [], ...topic }: Topic, { channelId, parentId, place }: Place): object {
  const id = (parentId || channelId) * 100 + place
  return {
    ...topic,
    id,
    sub_title,
    created_at: channelSince,
    updated_at: channelSince,
    channel_id: channelId,
    parent_id: parentId,
    sort: place,
    is_top: Number(!child.length),
    child: child.map((topic, index) => toWire(topic, { channelId, parentId: id, place: index + 1 })),
  }
}
