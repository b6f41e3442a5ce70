/*
 * Finds values that are words instead of numbers. One pattern yields at most one weather for the
 * whole text, while a vocabulary collects the words of each group into a list.
 */
import type { SharedValue } from '../findings.ts'
import { Vocabulary } from '../vocabulary.ts'
import { groups, weathers } from './value-words.ts'

/** What is told in words: the weather, and which fruits and vegetables there were. */
export const findTexts = (text: string): SharedValue[] => [...weatherIn(text), ...groupsIn(text)]

/**
 * A weather word counts only within four characters of one of these openings or of the start of
 * the text, with no punctuation or line break between.
 */
const weather = new RegExp(`(?:天气|今[天早晚]|昨[天晚]|外面|下[着了起]|一场|^)[^，。！？\\n]{0,4}?(${weathers})`)

function weatherIn(text: string): SharedValue[] {
  const found = weather.exec(text)?.[1]
  return found ? [{ name: '天气', unit: '', val_type: 'text', val: found.replace('下', '') }] : []
}

const known = new Vocabulary(
  Object.entries(groups).flatMap(([group, words]) => words.split(' ').map((word) => [word, group] as const)),
)
/** 苹果手机, 梨花, 橙汁 */
const somethingElse = /^(?:手机|电脑|公司|[树花园汁味干醋钟])/

function groupsIn(text: string): SharedValue[] {
  // Two characters behind the word are enough, as no alternative of the pattern is longer.
  const found = known.findIn(text).filter(({ end }) => !somethingElse.test(text.slice(end, end + 2)))
  // Groups come in the order of their table, not of the text; a repeated word is listed once.
  return Object.keys(groups).flatMap((name) => {
    const words = found.filter(({ meaning }) => meaning === name).map(({ word }) => word)
    return words.length ? { name, unit: '', val_type: 'array' as const, val: [...new Set(words)] } : []
  })
}
