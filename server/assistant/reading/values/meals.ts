import { isForUs } from '../actors.ts'
import { type Clause, linesOf } from '../clauses.ts'
import type { Card } from '../findings.ts'
import { findNumbers, type FoundNumber } from '../numbers.ts'
import type { People } from '../people.ts'
import { Vocabulary } from '../vocabulary.ts'
import { foods, meals } from './food-words.ts'

/** What was eaten, by meal; the meal holds until the end of the sentence. */
export function findMeals(text: string, people: People): Card[] {
  const cards = new Map<string, Card>()
  for (const clause of linesOf(text, people, namesFood).flat()) {
    const told = [clause.text, ...clause.lead.split('，').reverse()]
    const meal = told.values().filter((text) => !text.includes('没')).map(mealIn).find((found) => found)
    const isTheirs = clause.subject?.circle === 'stranger' && !isForUs(clause.text)
    const foods = meal && !isTheirs && !clause.isOpen && !clause.text.includes('没') ? foodsIn(clause) : []
    if (!meal || !foods.length) continue
    const { key, type: item_type } = meal
    const items = [...(cards.get(key)?.item_list ?? []), ...foods]
    cards.set(key, { key, card_type: 'SharedValueList', item_type, item_list: items })
  }
  return [...cards.values()]
}

const mealIn = (text: string) => meals.find(({ told }) => told.test(text))

const known = new Vocabulary(foods.map((food) => [food[0], food] as const))
const namesFood = (text: string) => known.isIn(text)

/** How far from a food it is told how much of it there was. */
const near = 12

const foodsIn = ({ text }: Clause) =>
  known.findIn(text).map(({ meaning: [name, emoji, usualUnit, calories], start, end }) => {
    const from = Math.max(0, start - near)
    const around = text.slice(from, end + near)
    const { num, unit = usualUnit } = countOf(around, findNumbers(around), start - from, end - from)
    return { emoji, name, num, unit, ...(unit === usualUnit && { calories: kilocalories(calories * num) }) }
  })

const units = '个碗杯片份根盘只颗枚粒勺条张袋笼盒克两斤'
const unitBetween = new RegExp(`^\\s*(?:[大小]?([${units}块]))?[的水煮煎炒白蒸烤热]*$`)
const unitBehind = new RegExp(`^([${units}])`)

/** 两个鸡蛋, 鸡蛋2个; without a number it is one. So is half of one: phones know only whole numbers. */
function countOf(text: string, numbers: FoundNumber[], start: number, end: number) {
  for (const number of numbers) {
    const found =
      number.end <= start
        ? unitBetween.exec(text.slice(number.end, start))
        : number.start === end && unitBehind.exec(text.slice(number.end))
    if (number.value && found) return { num: Math.max(1, Math.round(number.value)), unit: found[1] }
  }
  return { num: 1 }
}

export const kilocalories = (value: number) => ({ unit: '千卡', val_type: 'num', val: Math.round(value) })
