/*
 * Groups values into cards by three routes. Meals are read from the text itself, while drinks and
 * sports are picked from values that were already found and named. Meals come first because their
 * food names decide which drinks are left over.
 */
import type { Card } from '../findings.ts'
import type { People } from '../people.ts'
import { drinks, sports } from './food-words.ts'
import { findMeals, kilocalories } from './meals.ts'
import { toSharedValue } from './shared-value.ts'
import type { Value } from './names.ts'

/** What belongs together: meals, drinks, and how far and how long somebody ran. */
export function findCards(text: string, values: Value[], people: People): Card[] {
  const meals = findMeals(text, people)
  const eaten = meals.flatMap((meal) => meal.item_list.map(({ name }) => name))
  // 牛奶 listed at breakfast must not appear again as a drink. Only names are compared, so its whole
  // amount is left out here.
  const others = values.filter(({ name }) => !eaten.includes(name))
  return [...meals, ...cardOf('饮品', 'drink', drinksIn(others)), ...cardOf('运动', 'exercise', sportsIn(values))]
}

const cardOf = (key: string, item_type: Card['item_type'], items: Card['item_list']): Card[] =>
  items.length ? [{ key, card_type: 'SharedValueList', item_type, item_list: items }] : []

const drinksIn = (values: Value[]) =>
  values.flatMap(({ name, unit, amount }) => {
    // Calories are known by the cup, so other units make no drink: 2杯 of 咖啡 are 2 × 60 = 120.
    const drink = unit === '杯' && drinks.find((one) => one.name === name)
    if (!drink) return []
    return { emoji: drink.emoji, name: name.replace('喝', ''), num: amount, unit, calories: kilocalories(drink.calories * amount) }
  })

/** One of the two alone is a value like any other. */
const sportsIn = (values: Value[]) =>
  sports.flatMap(({ name, emoji, distance: distanceName }) => {
    // Both are looked up by exact name, such as 跑步 and 跑步距离.
    const [duration, distance] = [name, distanceName].map((key) => values.find((value) => value.name === key))
    if (!duration || !distance) return []
    return { emoji, name, duration: toSharedValue(duration), distance: toSharedValue(distance) }
  })
