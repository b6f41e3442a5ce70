import type { Version } from '../sync/versions.ts'

/** What a person put into a record. */
export interface RecordText {
  say: string
  tags: string[]
  photos: number
  /** False for notes that nobody wants an answer to. */
  wantsAnswer: boolean
}

interface Payload {
  say?: string
  tags?: string[]
  images?: string[]
  text_is_need_ai_analysis?: boolean
}

const hashTag = /[＃#]([^\s＃#]+)/g

/** The payload lies under the name of the record's form. */
export function readRecord({ content, form_name, keywords }: Version): RecordText {
  const payloads = JSON.parse(String(content || '{}')) as Record<string, Payload | undefined>
  const {
    say = '',
    tags = [],
    images = [],
    text_is_need_ai_analysis = true,
  } = payloads[String(form_name || 'voice_record')] ?? {}
  const named = [...say.matchAll(hashTag)].map(([, tag]) => tag!)
  const known = Array.isArray(keywords) ? (keywords as string[]) : []
  return {
    say: say.replaceAll(hashTag, '').trim(),
    tags: [...new Set([...named, ...tags, ...known])],
    photos: images.length,
    wantsAnswer: text_is_need_ai_analysis,
  }
}

/** Nothing when they can't be read. */
export function attributesOf({ attribute }: Version): Record<string, unknown> | undefined {
  try {
    return Object(JSON.parse(String(attribute || '{}')))
  } catch {
    return undefined
  }
}
