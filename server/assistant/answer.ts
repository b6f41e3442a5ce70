import type { RecordText } from './record-text.ts'
import { excerptOf, keywordsOf, moodOf } from './words.ts'

/** The analysis as phones keep it with the record. */
export interface Analysis {
  Context: string
  MoodIndex: string | null
  Mood: string[]
  Keywords: string[]
  /** The themes under which the record is filed, or is to be filed by its phone. */
  Classification: string[]
  /** What was found in a record that isn't kept here; else it stands in the record itself. */
  DataRecord: unknown[]
  Error: string | null
  isProgress: boolean
}

export interface Wishes {
  /** Write an answer. */
  echo: boolean
  /** Name keywords, and file records under themes. */
  sort: boolean
}

export function answer(record: RecordText, { echo, sort }: Wishes): Analysis {
  const { mood, index } = moodOf(record.say)
  const keywords = [...new Set([...record.tags, ...keywordsOf(record.say, 4)])]
  return {
    Context: echo && record.wantsAnswer ? paragraphs(record, keywords).join('\n\n') : '',
    MoodIndex: `${index}/10`,
    Mood: [mood],
    Keywords: sort ? keywords : [],
    Classification: [],
    DataRecord: [],
    Error: null,
    isProgress: false,
  }
}

/** Says plainly that no language model has read the record. */
function paragraphs({ say, photos }: RecordText, keywords: string[]) {
  const read = say ? `你写下了「${excerptOf(say)}」。${moodOf(say).answer}` : '我收到了你的记录。'
  const seen = photos.length ? `${photos.length} 张照片也替你收好了。` : ''
  const kept = keywords.length ? `我记下了：${keywords.slice(0, 3).join('、')}。` : '想到什么，随时再写给我。'
  return [`（测试回复）${read}`, seen + kept]
}
