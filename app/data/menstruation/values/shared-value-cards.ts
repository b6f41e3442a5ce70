/*
 * Defines the kinds of card and turns JSON into the right one. SharedValueCard reads its list
 * through readCard, which looks up a reader by the card's type in the registry that the calls at
 * the end fill. SharedValueList does the same for items that share one type. The two differ on
 * failure: a bad item is left out of a list, while a bad card makes the whole group throw.
 */
import { integer, optional, text, type JsonForm } from '#app/base/json-form.ts'
import { toList, toModel, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { readerNamed, registerType } from '#app/base/types.ts'
import {
  SharedValueCardBase,
  SharedValueCardType,
  baseForm,
  cardWith,
  kind,
  neededQuantity,
  number,
  orElse,
  orNull,
  quantities,
  quantity,
  textList,
  words,
} from './card-form.ts'

export class SharedValueList extends SharedValueCardBase {
  static readonly typeName = 'SharedValueList'
  itemType: SharedValueCardType = SharedValueCardType.none
  /** Empty for a type that this app doesn't know. */
  itemList: SharedValueCardBase[] = []

  static fromJson(json: JsonMap) {
    const itemType = kind.read(json.item_type)
    const read = readerNamed(`shared_value_${itemType}`)
    // The type picks one reader for all items: "lunch" leads to shared_value_lunch and so to the
    // food card. readItem gives a list of one or none, which flat() joins, so a failed item leaves
    // no gap.
    const itemList = read ? toList(json.item_list, (item) => readItem(() => read(item as JsonMap))).flat() : []
    return Object.assign(new SharedValueList(), baseForm.read(json), { itemType, itemList })
  }

  override toJson() {
    // Each item writes itself, so the fields of its own kind are kept.
    return { ...super.toJson(), item_type: this.itemType, item_list: this.itemList.map((item) => item.toJson()) }
  }
}

/** One that can't be read takes no other with it. */
function readItem(read: () => object) {
  try {
    return [read() as SharedValueCardBase]
  } catch (error) {
    debugLog('An item of a card is left out', { error, tag: 'cards' })
    return []
  }
}

const list: JsonForm<SharedValueList | undefined> = {
  read: (value) => toModel(value, SharedValueList.fromJson),
  // An absent list is written as null, not left out.
  write: (value) => value?.toJson() ?? null,
}

/**
 * The type is taken from fromJson because only its result is typed with the card's fields; the
 * class that cardWith returns declares just the common ones.
 */
export type SharedValueFoodCard = ReturnType<typeof SharedValueFoodCard.fromJson>
export const SharedValueFoodCard = cardWith('SharedValueFoodCard', {
  other: quantities,
  emoji: words,
  name: words,
  num: orElse(integer, 0),
  unit: words,
  price: number,
  classOf: words,
  sodium: quantity,
  calories: quantity,
  protein: quantity,
  fat: quantity,
  carbohydrate: quantity,
  fiber: quantity,
  healthIndex: quantity,
  ingredients: textList,
})

export type SharedValueDrinkCard = ReturnType<typeof SharedValueDrinkCard.fromJson>
/**
 * Unlike food, a drink may have a fractional amount, such as 2.5. Its calories are stricter than
 * the other quantities: a value that is there but is no quantity, such as a bare number, throws
 * instead of being dropped. If both "other" and "others" come, "other" wins, and only that name is
 * written.
 */
export const SharedValueDrinkCard = cardWith(
  'SharedValueDrinkCard',
  {
    emoji: words,
    other: quantities,
    name: words,
    num: number,
    unit: words,
    price: number,
    calories: optional(neededQuantity),
    protein: quantity,
    fat: quantity,
    carbohydrate: quantity,
    fiber: quantity,
    sodium: quantity,
    sugar: quantity,
    caffeine: quantity,
    alcohol: quantity,
    healthIndex: quantity,
  },
  // Other apps write "others".
  (json) => ({ ...json, other: json.other ?? json.others }),
)

export type SharedValueCardTypeExercise = ReturnType<typeof SharedValueCardTypeExercise.fromJson>
/**
 * Here the further values are called "others" in both directions, so there is no renaming as for
 * drinks.
 */
export const SharedValueCardTypeExercise = cardWith('SharedValueCardTypeExercise', {
  name: words,
  type: words,
  num: number,
  unit: words,
  emoji: words,
  others: quantities,
  calories: quantity,
  duration: quantity,
  distance: quantity,
})

export type SharedValueCardTypePersonalPreference = ReturnType<typeof SharedValueCardTypePersonalPreference.fromJson>
export const SharedValueCardTypePersonalPreference = cardWith('SharedValueCardTypePersonalPreference', {
  name: words,
  emoji: words,
  others: quantities,
})

export type SharedValueImageScan = ReturnType<typeof SharedValueImageScan.fromJson>
export const SharedValueImageScan = cardWith('SharedValueImageScan', {
  others: quantities,
  theme: words,
  classify: words,
  document: words,
  structuredInfo: list,
})

export type SharedValueStandardCard = ReturnType<typeof SharedValueStandardCard.fromJson>
export const SharedValueStandardCard = cardWith('SharedValueStandardCard', { name: words, other: quantities })

export type SharedValueAccountingCard = ReturnType<typeof SharedValueAccountingCard.fromJson>
/**
 * The amount is the one field without a fallback: a card without it can't be read. `classof` is a
 * single word, so its JSON name differs from the class_of of food.
 */
export const SharedValueAccountingCard = cardWith('SharedValueAccountingCard', {
  emoji: words,
  others: quantities,
  amount: neededQuantity,
  type: words,
  theme: words,
  classof: words,
  date: orNull(quantity),
  accountingId: orNull(optional(integer)),
  listValue: list,
})

export type SharedValueReminderCard = ReturnType<typeof SharedValueReminderCard.fromJson>
/**
 * All five fields may be missing, and each is then written as an explicit null.
 */
export const SharedValueReminderCard = cardWith('SharedValueReminderCard', {
  time: orNull(quantity),
  content: orNull(optional(text)),
  state: orNull(optional(text)),
  error: orNull(optional(text)),
  taskId: orNull(optional(integer)),
})

/** The cards of one record. */
export class SharedValueCard {
  static readonly typeName = 'SharedValueCard'
  sharedValue: SharedValueCardBase[] = []

  static fromJson(json: JsonMap) {
    // An error from readCard isn't caught here, so one unreadable card fails the group;
    // AppsContextSharedQuantity then has no card but still holds its JSON.
    return Object.assign(new SharedValueCard(), { sharedValue: toList(json.shared_value, readCard) })
  }

  toJson(): JsonMap {
    return { shared_value: this.sharedValue.map((card) => card.toJson()) }
  }

  getSectionKey() {
    return this.sharedValue.map(({ key }) => key)
  }
}

function readCard(json: unknown): SharedValueCardBase {
  const { card_type: type, key } = json as JsonMap
  // The short name goes first, as in "lunch" for shared_value_lunch; after it the type itself is
  // tried, which finds a class name such as SharedValueReminderCard.
  const read = typeof type === 'string' ? (readerNamed(`shared_value_${type}`) ?? readerNamed(type)) : undefined
  // Without a reader only the key is taken over and the kind stays "none", whatever the JSON said.
  const card = read ? read(json as JsonMap) : Object.assign(new SharedValueCardBase(), { key: words.read(key) })
  // The registry also holds types that are no cards, so the result has to be checked and not just
  // the name.
  if (!(card instanceof SharedValueCardBase)) throw new TypeError(`${type} is no card`)
  return card
}

registerType(SharedValueCard)
registerType(SharedValueList)
// Three meals share one class; cardType still tells them apart. Names are looked up only when JSON
// is read, so the order of these calls doesn't matter.
registerType(SharedValueFoodCard, ['shared_value_breakfast', 'shared_value_lunch', 'shared_value_dinner'])
registerType(SharedValueDrinkCard, ['shared_value_drink'])
registerType(SharedValueCardTypeExercise, ['shared_value_exercise'])
registerType(SharedValueCardTypePersonalPreference, ['shared_value_personal_preference'])
registerType(SharedValueImageScan, ['shared_value_image_scan'])
registerType(SharedValueStandardCard, ['shared_value_standard'])
registerType(SharedValueAccountingCard, ['shared_value_accounting'])
registerType(SharedValueReminderCard, ['shared_value_reminder'])
