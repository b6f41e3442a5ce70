/*
 * Supplies the forms, pairs of a reader and a writer, from which card classes are put together.
 * Small forms settle what a missing or unreadable field becomes: a default, nothing, or an error
 * that makes the card unreadable. cardWith joins such fields with the key and kind that all cards
 * have, and returns a class that reads and writes through that one form.
 */
import type { EnumOf } from '#app/base/enums.ts'
import { listOf, oneOf, optional, record, text, type JsonForm, type ValueOf } from '#app/base/json-form.ts'
import { isJsonMap, toList, toMap, toReal, type JsonMap } from '#app/base/json.ts'
import { SharedValueModel } from './shared-value-model.ts'

export const SharedValueCardType = {
  none: 'none',
  list: 'list',
  food: 'food',
  drink: 'drink',
  breakfast: 'breakfast',
  lunch: 'lunch',
  dinner: 'dinner',
  accounting: 'accounting',
  item: 'item',
  reminder: 'reminder',
  exercise: 'exercise',
  itinerary: 'itinerary',
  personalPreference: 'personal_preference',
  person: 'person',
  other: 'other',
  foodManage: 'food_manage',
  imageScan: 'image_scan',
  standard: 'standard',
} as const
export type SharedValueCardType = EnumOf<typeof SharedValueCardType>

export const kind = oneOf<SharedValueCardType>(SharedValueCardType, 'none')

/**
 * The default stands in for null and undefined only. A value of the wrong type still reaches the
 * reader, so orElse(integer, 0) turns a missing number into 0 but throws on 2.5.
 */
export const orElse = <T>({ read, write }: JsonForm<T>, missing: T): JsonForm<T> => ({
  read: (value) => (value === undefined || value === null ? missing : read(value)),
  write,
})

/** Says so when it holds nothing. */
export const orNull = <T>({ read, write }: JsonForm<T | undefined>): JsonForm<T | undefined> => ({
  read,
  write: (value) => write(value) ?? null,
})

export const words = orElse(text, '')
export const number: JsonForm<number> = { read: (value) => toReal(value) ?? 0, write: (value) => value }

export const neededQuantity: JsonForm<SharedValueModel> = {
  read(value) {
    if (!isJsonMap(value)) throw new TypeError(`${JSON.stringify(value)} is no quantity`)
    return SharedValueModel.fromJson(value)
  },
  write: (value) => value.toJson(),
}

/** What can't be read is nothing. */
export const quantity: JsonForm<SharedValueModel | undefined> = {
  ...optional(neededQuantity),
  // A value that is no map has to be dropped before neededQuantity sees it, since that would throw
  // and take the whole card along.
  read: (value) => optional(neededQuantity).read(toMap(value)),
}

export const quantities: JsonForm<SharedValueModel[]> = {
  ...listOf(neededQuantity),
  // Unlike a single optional quantity, an item that is no map throws here.
  read: (value) => toList(value, neededQuantity.read),
}

export const textList: JsonForm<string[]> = { ...listOf(text), read: (value) => toList(value, text.read) }

const baseFields = { key: words, cardType: kind }
export const baseForm = record(baseFields)

/** Something that the assistant found in a record. Of a kind that this app doesn't know it is no more than this. */
export class SharedValueCardBase {
  key = ''
  cardType: SharedValueCardType = SharedValueCardType.none

  toJson(): JsonMap {
    return baseForm.write(this) as JsonMap
  }
}

type Fields = Record<string, JsonForm<never>>
type ValuesOf<F> = { -readonly [Name in keyof F]: ValueOf<F[Name]> }

/** A kind of card with these values, beside those that all have. */
export function cardWith<const F extends { [Name in keyof F]: JsonForm<ValueOf<F[Name]>> }>(
  typeName: string,
  fields: F,
  prepare = (json: JsonMap) => json,
) {
  // One form serves both directions, so a field can't be read and then forgotten in writing. It
  // also translates names: classOf stands in JSON as class_of.
  const form = record({ ...baseFields, ...fields } as unknown as Fields) as unknown as JsonForm<object>
  class Card extends SharedValueCardBase {
    static readonly typeName = typeName

    constructor(values: ValuesOf<F> & Partial<SharedValueCardBase>) {
      super()
      // This must follow super(), whose initial key and kind would otherwise overwrite the values
      // given.
      Object.assign(this, values)
    }

    static fromJson(json: JsonMap) {
      return new Card(form.read(prepare(json)) as ValuesOf<F>) as Card & ValuesOf<F>
    }

    /**
     * The form includes the base fields already, so there is no call to super.
     */
    override toJson() {
      return form.write(this) as JsonMap
    }
  }
  return Card
}
