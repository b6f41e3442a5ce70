/*
 * Builds the question for a chat turn: persona and task, then the earlier messages, then one user
 * message with the material from memory and the new words. The material stands in the last message
 * only, so it belongs to the question it was gathered for. Records and entries are quoted, which
 * keeps them apart from what the user says now.
 */
import { ofChild } from '../../family.ts'
import type { Memory } from '../../memory.ts'
import type { Said } from '../../mind.ts'
import { dayOf, type Found } from '../../recollection.ts'
import type { Question } from '../service.ts'
import { character, dateOf } from './character.ts'
import { quoted } from './record.ts'

const task = `你在和对方聊天。每次先给你资料：他的记录、在表单里记下的和合计，再是他的话。
他问起过去的事，只凭资料回答，说出日期；资料里没有，就说没有找到。合计已经算好，不要再加。他向你要主意或文章时，才写得长一些。`

export const talkOn = ({ question, earlier }: Said, { today, records, entries, months }: Memory): Question => ({
  messages: [
    { role: 'system', content: `${character}\n\n${task}` },
    ...earlier,
    {
      role: 'user',
      content: `资料
今天：${dateOf(today)}
记录：
${listed(records.map(inQuotes))}
表单：
${listed(entries.map(inQuotes))}
他问的日子里的合计，按月：
${listed([...months].map(([month, sums]) => `${month}：${largest(sums)}`))}

他的话
${question}`,
    },
  ],
})

const inQuotes = (found: Found) => dayOf(found) + ofChild(found.child) + quoted(found.text)

/**
 * Keeps the 20 largest sums of a month, largest first, so the prompt stays short.
 */
const largest = (sums: Map<string, number>) =>
  [...sums]
    .sort(([, one], [, other]) => other - one)
    .slice(0, 20)
    .map(([name, amount]) => `${name} ${amount}`)
    .join('，')

/**
 * An empty list becomes "- 没有", so the model reads that nothing was found instead of a blank.
 */
const listed = (lines: string[]) => (lines.length ? lines : ['没有']).map((line) => `- ${line}`).join('\n')
