/*
 * Turns a text and its sums into the map of named values and the cards for meals, drinks and
 * sports. Measured values and money totals are gathered first, because keywords, drinks and sports
 * are all drawn from that one list. Weather and groups are read from the text itself and join only
 * the map. Meals come before drinks, which need them so as not to tell one thing twice.
 */
import type { Card, SharedQuantity, SharedValue, Sum } from './findings.ts'
import { drinks, sports } from './food-words.ts'
import { findMeals, kilocalories } from './meals.ts'
import { groups, weathers } from './value-words.ts'
import { findValues, type Value } from './values.ts'

/** Values and cards as the phones keep them, and the words that their records are found by. */
export function shareFindings(text: string, sums: Sum[]) {
  const values = [...findValues(text), ...moneyOf(sums)]
  // The map holds one entry for a name, so of two with the same name the later one stays.
  const shared = [...values.map(toShared), ...findWeather(text), ...findGroups(text)]
  const eaten = findMeals(text)
  const cards = [...eaten, ...drinksIn(values, eaten), ...sportsIn(values)]
  return {
    sharedQuantity: [
      ...(shared.length ? [{ text: '', card: null, shared_value_map: Object.fromEntries(shared.map((it) => [it.name, it])) }] : []),
      ...(cards.length ? [{ text: '', card: { shared_value: cards }, shared_value_map: {} }] : []),
    ] satisfies SharedQuantity[],
    keywords: [...new Set(values.flatMap(({ name }) => [name, name.replace(/(?:距离|个数|页数)$/, '')]))],
  }
}

function moneyOf(sums: Sum[]): MoneyValue[] {
  const total = (form: Sum['form']) => sums.reduce((all, sum) => all + (sum.form === form ? sum.amount : 0), 0)
  const values = [
    { name: '花费', unit: '元', amount: total('accounting_expense') },
    { name: '收入', unit: '元', amount: total('accounting_income') },
  ] as const
  // A total of zero is left out: a text that tells only of expenses gets no 收入.
  return values.filter(({ amount }) => amount)
}

type MoneyValue = Omit<Value, 'unit'> & { unit: '元' }
type AnyValue = Value | MoneyValue

const toShared = ({ name, unit, amount }: AnyValue): SharedValue =>
  unit === 's'
    ? { name, unit: '', val_type: 'qn_duration', val: durationText(amount) }
    : { name, unit, val_type: 'num', val: Math.round(amount * 100) / 100 }

/**
 * Hours aren't carried into days: 5400 gives 0y0m0d1h30min0s, and 90000 gives 25h.
 */
const durationText = (seconds: number) =>
  `0y0m0d${Math.floor(seconds / 3600)}h${Math.floor((seconds % 3600) / 60)}min${Math.round(seconds % 60)}s`

/**
 * At most four characters, and no punctuation, may stand between the cue and the weather, which
 * keeps both within one clause.
 */
const weather = new RegExp(`(?:天气|今[天早晚日]|昨[天晚]|外面|[^天]下[着了起]?|一场)[^，。！？\\n]{0,4}?(${weathers})`)

function findWeather(text: string): SharedValue[] {
  const found = weather.exec(text)?.[1]
  return found ? [{ name: '天气', unit: '', val_type: 'text', val: found.replace(/^下|天$/g, '') }] : []
}

const findGroups = (text: string): SharedValue[] =>
  Object.entries(groups).flatMap(([name, words]) => {
    // What follows a name can make it something else: 苹果 before 手机 or 汁 would not count.
    const found = text.match(new RegExp(`(?:${words.replaceAll(' ', '|')})(?!手机|电脑|公司|[树花园汁味干醋])`, 'g'))
    return found ? [{ name, unit: '', val_type: 'array', val: [...new Set(found)] }] : []
  })

function drinksIn(values: AnyValue[], eaten: Card[]): Card[] {
  const inMeals = JSON.stringify(eaten)
  const found = values.flatMap(({ name, unit, amount }) => {
    // A name found anywhere in the meal cards is skipped. The calories listed are for one cup,
    // hence multiplied by the amount below.
    const drink = unit === '杯' && !inMeals.includes(name) ? drinks[name] : undefined
    if (!drink) return []
    const [emoji, calories] = drink
    return { emoji, name: name.replace('喝', ''), num: amount, unit, calories: kilocalories(calories * amount) }
  })
  return cardOf('饮品', 'drink', found)
}

/** Gathers how long and how far; one alone is a value like any other. */
function sportsIn(values: AnyValue[]): Card[] {
  const valueOf = (name: string) => values.find((value) => value.name === name)
  const found = Object.entries(sports).flatMap(([name, emoji]) => {
    // Both must be there: 跑步 without 跑步距离 would make no card and stay in the map only.
    const [duration, distance] = [valueOf(name), valueOf(`${name}距离`)]
    if (!duration || !distance) return []
    return { emoji, name, duration: toShared(duration), distance: toShared(distance) }
  })
  return cardOf('运动', 'exercise', found)
}

const cardOf = (key: string, item_type: Card['item_type'], items: object[]): Card[] =>
  items.length ? [{ key, card_type: 'SharedValueList', item_type, item_list: items }] : []
