/*
 * Answers, reads and chats without a language model, from word lists and from what was written
 * before. wordLists serves for shared and private words alike where no model is connected, while
 * withheld and unheard hold the replies and refusals for private ones. Moods come from moodOf and
 * words from keywordsOf; both talk methods go through recall, which answers with the records that
 * recollect finds.
 */
import { unheardInPrivate } from '#protocol/speech.ts'
import { Refusal } from '../refusal.ts'
import type { Author } from '../server.ts'
import type { Impression, Mind, Minds, Said, Words } from './mind.ts'
import { moodOf } from './moods.ts'
import type { RecordText } from './record-text.ts'
import { dayOf, type Found, latestFirst, recollect, type Recollection } from './recollection.ts'
import { excerptOf, keywordsOf } from './words.ts'

const remark = '（测试润色：没有连接智能服务）'

/** Stands in for a language model, and says so plainly. */
export const wordLists: Mind = {
  async *answer(_, record, words) {
    yield paragraphs(record, words).join('\n\n')
  },
  read: async (_, record, words) => moodAndWords(record, words),
  talk: (author, said) => recall('（测试回复）这里没有连接智能服务，我只能翻看你的记录。', author, said),
  /** Once, however often the text is reworked. */
  async *polish(_, { text }) {
    yield text.replaceAll(remark, '') + remark
  },
  invitation: '这里没有连接智能服务，但我可以翻看你的记录。你可以这样问我：',
}

export const withoutModel: Minds = { forShared: wordLists, forPrivate: wordLists }

/** What is private isn't sent to a model on another machine. */
export const withheld: Omit<Mind, 'hear'> = {
  async *answer(_, { say }) {
    yield `${moodOf(say).answer}\n\n这条记录是私密的，没有交给智能服务。`
  },
  read: wordLists.read,
  talk: (author, said) => recall('私密日历里的话不会交给智能服务，我只能翻看你的记录。', author, said),
  async *polish() {
    // In a generator this is thrown when the first piece is asked for, not when polish is called.
    throw new Refusal('私密的文字不会交给智能服务，叶叶没法润色')
  },
  invitation: '私密日历里的话不会交给智能服务，但我可以翻看你的记录。你可以这样问我：',
}

export const unheard: Pick<Mind, 'hear'> = {
  async hear() {
    throw new Refusal(unheardInPrivate)
  },
}

/** How a record feels, and what it is about. */
export function moodAndWords({ say }: RecordText, [, , family]: Words): Impression {
  const { mood, index } = moodOf(say)
  return { mood: [mood], index, keywords: keywordsOf(say, 4, family?.children) }
}

function paragraphs({ say, tags, photos }: RecordText, [, , family]: Words) {
  const read = say ? `你写下了「${excerptOf(say)}」。${moodOf(say).answer}` : '我收到了你的记录。'
  const seen = photos.length ? `${photos.length} 张照片也替你收好了。` : ''
  // Tags come first, and a word that is also a tag counts once. Tags 家 and 体重 with the words 体重
  // and 公园 give 家、体重、公园, just the three that are named.
  const keywords = [...new Set([...tags, ...keywordsOf(say, 4, family?.children)])]
  const kept = keywords.length ? `我记下了：${keywords.slice(0, 3).join('、')}。` : '想到什么，随时再写给我。'
  return [`（测试回复）${read}`, seen + kept]
}

async function* recall(introduction: string, author: Author, said: Said) {
  yield [introduction, ...listOf(await recollect(author, said))].join('\n\n')
}

function listOf({ words, about, records }: Recollection) {
  const found = records.toSorted(latestFirst).map((record) => `- ${dayOf(record)}${whose(record)}：${excerptOf(record.text)}`).join('\n')
  if (found) return [about ? `关于「${about}」，你记录过：` : '你最近的记录：', found]
  // The outer brackets close what join leaves open: 公园 and 面包 become 「公园」「面包」.
  return [words.length ? `没有找到提到「${words.join('」「')}」的记录。` : '我还没有找到你写下的文字。']
}

/** 宝宝 may be any of several children. */
const whose = ({ child }: Found) => (child ? `（${excerptOf(child)}）` : '')
