/*
 * Keeps the fixed list of channels and gives it out in two shapes: a versioned one, and a fuller
 * one whose picture addresses begin with the caller's origin. Looking up an identify and testing
 * an id use the same list, so what is offered and what is accepted agree.
 */
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'

export const channelSince = '2024-01-01 00:00:00.000000'

/** Moves with every change of the list below. */
const version = '1'

const channel = (id: number, identify: string, name: string, describe: string, tag: string) => ({ id, identify, name, describe, tag })

/** Phones post into the first one. */
const channels = [
  channel(1, 'heart_space', '心空', '写下此刻，遇见懂你的人', '心情'),
  channel(2, 'parenting', '育儿日常', '带娃路上的小事和大事', '宝宝'),
  channel(3, 'little_things', '生活小记', '饭桌、阳台和散步的路', '生活'),
]

export const listChannels = () => ({
  version,
  channels: channels.map(({ id, identify, name, tag }) => ({
    id,
    sort: id,
    user_id: 0,
    identify,
    name,
    tag: [tag],
    attribute: '{}',
  })),
})

/**
 * Compares strictly and refuses when nothing matches, so whoever gets an answer has a channel and
 * need not check for undefined.
 */
export function channelNamed(identify: unknown) {
  const channel = channels.find((channel) => channel.identify === identify)
  refuseUnless(channel, '没有这个频道')
  return channel
}

export const isChannel = (id: unknown) => channels.some((channel) => channel.id === id)

/**
 * Picture names follow from the id: channel 2 gets 2.svg as its banner and avatar_00002.png as its
 * icon. A channel added to the list needs both pictures.
 */
export const getChannels = ({ origin }: Call) => ({
  user_channel: channels.map((channel) => ({
    ...channel,
    user_id: 0,
    created_at: channelSince,
    updated_at: channelSince,
    banner: `${origin}/mstatic/background/${channel.id}.svg`,
    icon: `${origin}/mstatic/avatar/avatar_${String(channel.id).padStart(5, '0')}.png`,
  })),
  system_channel: [{ type: 'webview', url: `${origin}/zh/duskleaf/help`, icon: `${origin}/mstatic/duskleaf.aiprofile/duskleaf.webp` }],
})
