/*
 * Builds the question for a short reply to a fresh record: persona and task as the system message,
 * the described words as the user's, and of the photos only their number.
 */
import type { Words } from '../../mind.ts'
import type { RecordText } from '../../record-text.ts'
import type { Question } from '../service.ts'
import { character } from './character.ts'
import { describe } from './record.ts'

const task = `对方刚写下一条记录。用一到三句话回应：接住他的心情，或说说里面一个小细节。不复述，不列标题，不记账。
他写下的问句若不是问你，就只回应心情，不解释，不讲道理。
照片你看不到，只知道有几张。`

export const answerTo = ({ photos }: RecordText, words: Words): Question => ({
  messages: [
    { role: 'system', content: `${character}\n\n${task}` },
    { role: 'user', content: `照片：${photos.length} 张\n${describe(words)}` },
  ],
})
