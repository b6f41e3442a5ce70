/*
 * These tests fix how cards are chosen by kind, which missing fields are tolerated and what is
 * written back. They read plain JSON through the card classes and compare the result, down to a
 * shared quantity that holds a whole card.
 */
import { expect, test } from 'vitest'
import { AppsContextSharedQuantity } from './shared-quantity.ts'
import { SharedValueAccountingCard, SharedValueCard, SharedValueDrinkCard, SharedValueFoodCard, SharedValueList, SharedValueReminderCard } from './shared-value-cards.ts'

const quantity = { unit: '克', val_type: 'num', val: 3, name: '糖', icon: '', index: 0 }

test('each card is read by its kind; of an unknown one the key is known', () => {
  const cards = [
    { key: '午饭', card_type: 'lunch', name: '米饭', num: 1 },
    { key: '买菜', card_type: 'food' },
    { key: '提醒', card_type: 'SharedValueReminderCard' },
  ]
  const group = SharedValueCard.fromJson({ shared_value: JSON.stringify(cards) })
  expect(group.getSectionKey()).toEqual(['午饭', '买菜', '提醒'])
  expect(group.sharedValue[0]).toBeInstanceOf(SharedValueFoodCard)
  // "food" is a listed kind, but no reader is registered as shared_value_food, so only the key
  // survives and the kind stays "none".
  expect(group.sharedValue[1]).toEqual({ key: '买菜', cardType: 'none' })
  // No reader has the prefixed name, so the bare type name is tried next.
  expect(group.sharedValue[2]).toBeInstanceOf(SharedValueReminderCard)
  // SharedValueModel has a registered reader too, but what it reads is no card.
  expect(() => SharedValueCard.fromJson({ shared_value: [{ card_type: 'SharedValueModel' }] })).toThrow()
})

test('a card is written as it is read, with nothing where nothing is known', () => {
  const food = { key: '', card_type: 'lunch', other: [quantity], emoji: '🍚', name: '米饭', num: 1, unit: '碗', price: 2.5, class_of: '', ingredients: ['米'] }
  expect(SharedValueFoodCard.fromJson(food).toJson()).toEqual(food)
  expect(SharedValueReminderCard.fromJson({}).toJson()).toMatchObject({ time: null, content: null, task_id: null })
  // A portion of food must be whole, and an accounting card needs its amount.
  expect(() => SharedValueFoodCard.fromJson({ num: 2.5 })).toThrow()
  expect(() => SharedValueAccountingCard.fromJson({})).toThrow()
})

test.each(['other', 'others'])('the further values of a drink come as "%s"', (key) => {
  const list = SharedValueList.fromJson({ item_type: 'drink', item_list: [{ num: '2.5', [key]: [quantity] }] })
  expect(list.itemList[0]).toBeInstanceOf(SharedValueDrinkCard)
  expect(list.toJson().item_list).toMatchObject([{ num: 2.5, other: [quantity] }])
})

test('what this app does not know of a card stays in the record', () => {
  const json = { shared_value_map: {}, text: '', card: { shared_value: [{ key: '行程', card_type: 'itinerary', stops: ['上海'] }] } }
  const shared = AppsContextSharedQuantity.fromJson(json)
  expect(shared.card?.getSectionKey()).toEqual(['行程'])
  // The stops are in no card class; they survive because the raw JSON is kept.
  expect(shared.toJson()).toEqual(json)
})
