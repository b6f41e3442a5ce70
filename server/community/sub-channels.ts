/*
 * Gives the topics of a channel as a tree, built from a fixed table. `getSubChannels` checks the
 * channel and `toWire` walks down the headings, numbering topics by their place.
 */
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { channelSince, isChannel } from './channels.ts'

interface Topic {
  title: string
  /** A code point of the phones' icon font. */
  icon: number
  sub_title: string
  child: Topic[]
}

const topic = (title: string, icon: number, sub_title: string): Topic => ({ title, icon, sub_title, child: [] })
const heading = (title: string, icon: number, child: Topic[]): Topic => ({ title, icon, sub_title: '', child })

/** By channel. */
const topics: Record<number, Topic[]> = {
  1: [
    topic('此刻的心情', 0xe66a, '一句话，一张照片'),
    heading('说给自己', 0xeedf, [
      topic('今天的小确幸', 0xe8b3, '再小也算'),
      topic('给明天的信', 0xe42a, '写给还没醒来的自己'),
    ]),
  ],
  2: [
    topic('第一次', 0xeeb3, '翻身、走路、自己吃面'),
    heading('带娃路上', 0xf0882, [
      topic('睡前故事', 0xeedf, '讲故事的人先睡着了'),
      topic('周末去哪儿', 0xe8b3, '近一点，也很好'),
    ]),
  ],
  3: [topic('今天吃什么', 0xf37d, '做给家里人的一顿饭'), topic('窗外', 0xf29d, '云、猫和路过的人')],
}

export function getSubChannels({ detail }: Call) {
  // `detail` is turned into a number before the check. A channel that `isChannel` accepts needs
  // its entry in `topics`, or there is nothing to walk through.
  const channelId = Number(detail)
  refuseUnless(isChannel(channelId), '没有这个频道')
  return toWire(topics[channelId]!, channelId)
}

const toWire = (topics: Topic[], channelId: number, parentId = 0): object[] =>
  topics.map(({ child, ...topic }, index) => {
    // In channel 2 the second topic is 202 and its first child 20201. Ids follow the order, so a
    // new topic belongs at the end of its list; fewer than a hundred siblings keep the ranges
    // apart.
    const id = (parentId || channelId) * 100 + index + 1
    return {
      ...topic,
      id,
      created_at: channelSince,
      updated_at: channelSince,
      channel_id: channelId,
      parent_id: parentId,
      sort: index + 1,
      is_top: Number(!child.length),
      child: toWire(child, channelId, id),
    }
  })
