import type { Said } from '../../mind.ts'
import { dayOf, type Memory } from '../../recollection.ts'
import type { Question } from '../service.ts'
import { character, dateOf } from './character.ts'
import { quoted } from './record.ts'

const task = `你在和对方聊天。每次先给你资料：他的记录和账本，再是他的话。
他问起过去的事，只凭资料回答，说出日期；资料里没有，就说没有找到。他向你要主意或文章时，才写得长一些。`

export function talkOn({ question, earlier }: Said, { today, records, months }: Memory): Question {
  const told = records.map((record) => `- ${dayOf(record)}${quoted(record.text)}`)
  const booked = [...months].map(([month, sums]) => `- ${month}：${listed(sums)}`)
  const known = [`今天：${dateOf(today)}`, '记录：', ...orNone(told), '账本，按月：', ...orNone(booked)].join('\n')
  return {
    messages: [
      { role: 'system', content: `${character}\n\n${task}` },
      ...earlier,
      { role: 'user', content: `资料\n${known}\n\n他的话\n${question}` },
    ],
  }
}

const orNone = (lines: string[]) => (lines.length ? lines : ['没有'])

/** The largest first. */
const listed = (sums: Map<string, number>) =>
  [...sums]
    .sort(([, one], [, other]) => other - one)
    .slice(0, 15)
    .map(([name, yuan]) => `${name} ${yuan} 元`)
    .join('，')
