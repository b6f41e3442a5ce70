/*
 * Turns a text into cards of what was eaten, one for a meal. Clauses are read in order, and a meal
 * that is named holds for the clauses behind it until another is named or the sentence ends; food
 * without a meal is left out. The foods of a clause are then matched with the numbers beside them
 * for amount and calories.
 */
import { type Clause, linesOf } from './clauses.ts'
import type { Card } from './findings.ts'
import { foods, meals } from './food-words.ts'
import { findNumbers, type FoundNumber } from './numbers.ts'

interface Food {
  emoji: string
  name: string
  num: number
  unit: string
  calories?: object
}

/**
 * Longer names come first, or a shorter one that begins them would be found instead.
 */
const anyFood = new RegExp(foods.map(([name]) => name).sort((one, other) => other.length - one.length).join('|'), 'g')
const counted = /^\s*(?:[大小]?([个碗杯片块份根盘只颗枚粒勺条张袋笼盒克两斤]))?[的水煮煎炒白蒸烤热]*$/
const countedBehind = /^([个碗杯片块份根盘只颗枚粒勺条张袋笼盒克两斤])/

/** What was eaten, by meal. */
export function findMeals(text: string): Card[] {
  const cards = new Map<string, Card & { item_list: Food[] }>()
  let place = { sentence: -1, meal: undefined as (typeof meals)[number] | undefined }
  for (const clause of linesOf(text).flat()) {
    const named = meals.find(([, , words]) => words.test(clause.text))
    // Even a planned clause sets the meal, though it adds no food itself.
    if (named || clause.sentence !== place.sentence) place = { sentence: clause.sentence, meal: named }
    const eaten = place.meal && !clause.isOpen && !/没/.test(clause.text) ? foodsIn(clause) : []
    if (!place.meal || !eaten.length) continue
    const [key, item_type] = place.meal
    const card = cards.get(key) ?? { key, card_type: 'SharedValueList', item_type, item_list: [] }
    card.item_list.push(...eaten)
    cards.set(key, card)
  }
  return [...cards.values()]
}

function foodsIn({ text }: Clause): Food[] {
  const numbers = findNumbers(text)
  return [...text.matchAll(anyFood)].map(({ 0: name, index }) => {
    const [, emoji, usualUnit, calories] = foods.find(([food]) => food === name)!
    const { num, unit = usualUnit } = countOf(text, numbers, index, index + name.length)
    // The listed calories are for one usual unit, so they are left out when the text counts in
    // another: at 80 for one 个, two make 160, but 100克 says nothing.
    return { emoji, name, num, unit, ...(unit === usualUnit && { calories: kilocalories(calories * num) }) }
  })
}

/** 两个鸡蛋, 鸡蛋2个; without a number it is one. Half a bowl is one, too: phones know only whole ones. */
function countOf(text: string, numbers: FoundNumber[], start: number, end: number) {
  for (const { value, ...number } of numbers) {
    const unit =
      number.end <= start
        ? counted.exec(text.slice(number.end, start))
        : number.start === end && countedBehind.exec(text.slice(number.end))
    // The first number that fits wins. In 7点鸡蛋 the 点 is no unit for food, so the 7 is passed over
    // and it stays one egg.
    if (value && unit) return { num: Math.max(1, Math.round(value)), unit: unit[1] }
  }
  return { num: 1 }
}

export const kilocalories = (value: number) => ({ unit: '千卡', val_type: 'num', val: Math.round(value) })
