/*
 * Reads meals straight from the text and collects their foods in one card per meal. Each clause is
 * given a meal by its own words or by what led up to it, then its foods are paired with numbers
 * and units. Clauses about strangers, open ones and those where nothing was eaten add no food.
 */
import { type Clause, clausesOf } from '../clauses.ts'
import type { Card } from '../findings.ts'
import { findNumbers } from '../numbers.ts'
import type { People } from '../people.ts'
import { Vocabulary } from '../vocabulary.ts'
import { foods, meals } from './food-words.ts'

/** What was eaten, by meal; the meal holds until the end of the sentence. */
export function findMeals(text: string, people: People): Card[] {
  const cards = new Map<string, Card>()
  // The pattern matches an empty place, so this only inserts a comma: 午饭米饭晚饭面条 becomes 午饭米饭，晚饭面条,
  // and each half finds its own meal.
  for (const clause of clausesOf(text.replaceAll(nextMeal, '，'), people, namesFood)) {
    // Own words come first, then the lead from its latest part backwards, so the nearest mention
    // of a meal wins.
    const told = [clause.text, ...clause.lead.split('，').reverse()]
    const meal = told.values().map(mealIn).find((found) => found)
    // 给儿子做了早饭 tells of cooking for somebody, so the foods that follow it are not counted.
    const isTheirs = clause.subject?.circle === 'stranger' || /给[^，]{1,4}做/.test(clause.lead)
    const foods = meal && !isTheirs && !clause.isOpen && !uneaten.test(clause.text) ? foodsIn(clause) : []
    if (!meal || !foods.length) continue
    const { key, type: item_type } = meal
    // A meal told of in several clauses keeps one card; foods are appended, and the same food may
    // be listed twice.
    const items = [...(cards.get(key)?.item_list ?? []), ...foods]
    cards.set(key, { key, card_type: 'SharedValueList', item_type, item_list: items })
  }
  return [...cards.values()]
}

/** 不给他吃粥, 吃不下饭, but not 吃了3个饺子就不吃了 */
const uneaten = /没|不(?:[给让肯想爱敢能][^，\d]{0,2})?[吃喝](?!了)|[吃喝]不下/

/** 午饭米饭晚饭面条 */
const nextMeal = /(?<=[^，。\n])(?=[早午中晚][餐饭](?![前后])|中午吃|晚上吃)/g

const mealIn = (text: string) => meals.find(({ told }) => told.test(text))

const known = new Vocabulary(foods.map((food) => [food.name, food] as const))
const namesFood = (text: string) => known.isIn(text)

/**
 * Decides once for the whole clause whether numbers stand before or behind the foods, by whether
 * the first number directly follows a food and is followed by that food's usual unit.
 */
function foodsIn({ text }: Clause) {
  const found = known.findIn(text)
  const numbers = findNumbers(text)
  const [first] = numbers
  /** 鸡蛋2个牛奶一杯, unlike 粥两个包子一杯牛奶 */
  const isBehind = found.some(({ meaning: { unit }, end }) => end === first?.start && text[first.end] === unit)
  // Phones know only whole numbers: no 半碗粥, 几个饺子.
  const isWhole = (start: number, end: number) =>
    isBehind ? text[end] !== '半' : !/[半几俩屉][^，\d吃]{0,2}$/.test(text.slice(0, start))
  return found.flatMap(({ meaning: { name, emoji, unit: usualUnit, calories }, start, end }) => {
    if (!isWhole(start, end)) return []
    // In 粥两个包子 no number ends before 粥, so it counts as one 碗, while 包子 gets the 2.
    const number = isBehind ? numbers.find((one) => one.start === end) : numbers.findLast((one) => one.end <= start)
    const between = text.slice(number?.end, isBehind ? undefined : start)
    const counted = number?.value && (isBehind ? unitBehind : unitBetween).exec(between)
    // A food without a matching number counts as 1, and fractions are rounded but never below 1.
    const num = counted ? Math.max(1, Math.round(number!.value!)) : 1
    const unit = (counted && counted[1]) || usualUnit
    // Calories hold for the usual unit only: 200ml牛奶 keeps its 200 but gets none, since 牛奶 is
    // reckoned by the 杯.
    return { emoji, name, num, unit, ...(unit === usualUnit && { calories: kilocalories(calories * num) }) }
  })
}

const units = '毫升|ml|公斤|千克|k?g|[个碗杯片份根盘只颗枚粒勺条张袋笼盒克两斤]'
/** 两片全麦面包, 两个煮鸡蛋, 200ml牛奶 */
const unitBetween = new RegExp(`^\\s*(?:[大小]?(${units}|块))?\\p{L}{0,2}$`, 'iu')
const unitBehind = new RegExp(`^(${units})`, 'i')

export const kilocalories = (value: number) => ({ unit: '千卡', val_type: 'num', val: Math.round(value) })
