import { calendarIdsOf } from '../calendars/members.ts'
import type { Author } from '../server.ts'
import { rowWithId } from '../sync/rows.ts'
import type { readWords } from './reading/read-words.ts'
import type { Told } from './reading/told.ts'
import { attributesOf, type RecordText } from './record-text.ts'

/**
 * What 叶叶 reads, answers and hears with: a language model, or the word lists that stand in for one. Nobody else asks which.
 * Words come a few at a time, or all at once. What doesn't succeed is a `Refusal`.
 */
export interface Mind {
  /** What she says to a record. */
  answer(author: Author, record: RecordText, words: Words): AsyncIterable<string>
  read(author: Author, record: RecordText, words: Words): Promise<Impression>
  talk(author: Author, said: Said): AsyncIterable<string>
  polish(author: Author, draft: Draft): AsyncIterable<string>
  /** What is said in a sound file; '' if nothing. Missing where nobody understands speech. */
  hear?(author: Author, wave: Uint8Array<ArrayBuffer>, milliseconds: number): Promise<string>
  /** Stands above the questions that she suggests; without it phones have one of their own. */
  invitation?: string
}

/** What is private goes to a model only on this very machine. */
export type Minds = Record<'forShared' | 'forPrivate', Mind>

export interface Place {
  /** Of what is told, where the request says so. */
  mode?: unknown
  calendarId?: number
}

export const mindFor = (author: Author, place: Place): Mind =>
  author.server.minds[isPrivatePlace(author, place) ? 'forPrivate' : 'forShared']

/** Words of a private calendar are private, whatever is said of them. Where nothing is said, any calendar of the user's decides. */
export function isPrivatePlace(author: Author, { mode, calendarId }: Place) {
  const modeOf = (id: number) => attributesOf(rowWithId(author.server, id)?.version ?? {}).StorageMode
  const calendars = calendarId ? [calendarId] : mode ? [] : calendarIdsOf(author)
  return [mode, ...calendars.map(modeOf)].some(isPrivate)
}

export const isPrivate = (mode: unknown) => mode === 'smart' || mode === 'local'

/** What is read of a record, when it was written, and who is known there by name. */
export type Words = Parameters<typeof readWords>

export interface Impression {
  mood: string[]
  /** From 1 to 10. */
  index: number
  keywords: string[]
  /** They take the place of those that the rules have found. */
  numbers?: Told
}

export interface Said {
  question: string
  /** The last turns, the oldest first. */
  earlier: { role: 'user' | 'assistant'; content: string }[]
  /** Where she looks for an answer; missing for all calendars of the user. */
  calendarId?: number
}

/** What is to be worded better. */
export interface Draft {
  text: string
  /** Stands where a picture is, or the format changes, and stays between the same words. */
  boundary: string
  wish: string
}
