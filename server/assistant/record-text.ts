import { readCharacters, readStatements } from '../limits.ts'
import type { Version } from '../sync/versions.ts'

/** What a person put into a record. */
export interface RecordText {
  say: string
  tags: string[]
  photos: string[]
  /** False for notes that nobody wants an answer to. */
  wantsAnswer: boolean
}

interface Payload {
  say?: string
  audio_path?: string
  tags?: string[]
  images?: string[]
  text_is_need_ai_analysis?: boolean
}

const hashTag = /[＃#]([^\s＃#]+)/g

export function readRecord(record: Version): RecordText {
  const { images = [], text_is_need_ai_analysis = true } = payloadOf(record)
  const known = Array.isArray(record.keywords) ? (record.keywords as string[]) : []
  return {
    say: sayIn(record),
    tags: [...new Set([...hashTagsOf(record), ...known])],
    photos: images,
    wantsAnswer: text_is_need_ai_analysis,
  }
}

/** What is said without the tags. */
export const sayIn = (record: Version) => wordsOf(record).replaceAll(hashTag, '').trim()

/** All that its writer said, with the tags: #体重 65公斤 */
export const textOf = (record: Version) => payloadOf(record).say ?? ''

export function withText(record: Version, say: string): Version {
  const content = { ...readContent(String(record.content)), [formOf(record)]: { ...payloadOf(record), say } }
  return { ...record, content: JSON.stringify(content) }
}

/** The name of the file with what was spoken. */
export const recordingOf = (record: Version) => /([\d-]+)\.wav/.exec(payloadOf(record).audio_path ?? '')?.[1] ?? ''

/** The same as far as it is read. */
export const wordsOf = (record: Version) => readablePart(textOf(record))

const statementEnd = /[\n，；;～~（）()。！!？?…]|,(?!\d{3})/g

/** Up to the end of a statement: half a number would say something else. */
export function readablePart(text: string) {
  const ends = Array.from(`${text}\n`.slice(0, readCharacters).matchAll(statementEnd), ({ index }) => index)
  return text.slice(0, ends.slice(0, readStatements).at(-1) ?? readCharacters)
}

/** Numbers, words and hash signs in the address of a web page say nothing. A tag may stand right behind it. */
export const withoutAddresses = (text: string) => text.replaceAll(/https?:\/\/[!-~]*[!"$-~]/gi, ' ')

/** The tags that its writer put into the words. */
export function hashTagsOf(record: Version): string[] {
  const { tags = [] } = payloadOf(record)
  return [...withoutAddresses(wordsOf(record)).matchAll(hashTag)].map(([, tag]) => tag!).concat(tags)
}

/** The names of those under which it is filed. */
export const themesIn = ({ theme }: Version) => listOf(theme)

export const listOf = (value: unknown) => (Array.isArray(value) ? value.map(String) : [])

/** It lies under the name of the record's form. */
const payloadOf = (record: Version): Payload => readContent(String(record.content || '{}'))[formOf(record)] ?? {}

const formOf = ({ form_name }: Version) => String(form_name || 'voice_record')

const readContent = keepingLast(JSON.parse)
const readAttribute = keepingLast((text) => Object(JSON.parse(text)))

/** Each step of reading a record looks into the same texts, which may be long. */
function keepingLast<T>(read: (text: string) => T) {
  let last: { text: string; value: T } | undefined
  return (text: string) => {
    if (last?.text !== text) last = { text, value: read(text) }
    return last.value
  }
}

/** Phones, too, begin anew where they can't be read. */
export function attributesOf({ attribute }: Partial<Version>): Record<string, unknown> {
  try {
    return readAttribute(String(attribute || '{}'))
  } catch {
    return {}
  }
}
