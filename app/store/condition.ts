import { encode } from './codec.ts'
import type { SqlValue } from './engine.ts'
import type { Column } from './schema.ts'

export type Test =
  | 'is'
  | 'isNot'
  | 'isIn'
  | 'above'
  | 'atLeast'
  | 'below'
  | 'atMost'
  | 'upTo'
  | 'startsWith'
  | 'contains'
  | 'containsAt'
  | 'has'
  | 'hasStart'
  | 'hasPart'
  | 'isEmpty'

export type Condition =
  | { and: Condition[] }
  | { or: Condition[] }
  | { not: Condition }
  | { column: string; test: Test; value: SqlValue }

export const and = (...conditions: Condition[]): Condition => ({ and: conditions })
export const or = (...conditions: Condition[]): Condition => ({ or: conditions })
export const not = (condition: Condition): Condition => ({ not: condition })

/** An empty value is lower than every other, in comparisons as in sorting. */
interface ValueTests<V> {
  is(value: V | undefined): Condition
  isNot(value: V | undefined): Condition
  isIn(values: readonly V[]): Condition
  above(value: V): Condition
  atLeast(value: V): Condition
  below(value: V): Condition
  atMost(value: V): Condition
  /** Both bounds belong to the range; a missing one leaves its end open. */
  between(from: V | undefined, to: V | undefined): Condition
}

interface TextTests<V> extends ValueTests<V> {
  startsWith(text: string): Condition
  contains(text: string): Condition
  /** For JSON: one of the texts under this key, however deep, contains it. */
  containsAt(key: string, text: string): Condition
}

interface ListTests {
  /** One element is the text. */
  has(text: string): Condition
  /** One element starts with the text. */
  hasStart(text: string): Condition
  /** One element contains the text. */
  hasPart(text: string): Condition
  isEmpty(): Condition
}

type TestsOf<V> = [V] extends [readonly string[]] ? ListTests : [V] extends [string] ? TextTests<V> : ValueTests<V>

export type Tests<T, K extends keyof T> = { readonly [P in K]-?: TestsOf<NonNullable<T[P]>> }

export class ColumnTests implements TextTests<unknown>, ListTests {
  private column: Column

  constructor(column: Column) {
    this.column = column
  }

  is = (value: unknown) => this.equality('is', value)
  isNot = (value: unknown) => this.equality('isNot', value)
  above = (value: unknown) => this.test('above', value)
  atLeast = (value: unknown) => this.test('atLeast', value)
  below = (value: unknown) => this.test('below', value)
  atMost = (value: unknown) => this.test('atMost', value)

  isIn = (values: readonly unknown[]) =>
    this.raw('isIn', JSON.stringify(values.map((value) => encode(this.column, value))))

  /** Nothing lies above a lower bound, so that the upper one needn't let it in: that is what an index can find. */
  between = (from: unknown, to: unknown) => {
    if (from === undefined) return to === undefined ? and() : this.atMost(to)
    return to === undefined ? this.atLeast(from) : and(this.atLeast(from), this.test('upTo', to))
  }

  startsWith = (text: string) => this.raw('startsWith', text)
  contains = (text: string) => this.raw('contains', text)
  containsAt = (key: string, text: string) => this.raw('containsAt', JSON.stringify([key, text]))
  has = (text: string) => this.raw('has', text)
  hasStart = (text: string) => this.raw('hasStart', text)
  hasPart = (text: string) => this.raw('hasPart', text)
  isEmpty = () => this.raw('isEmpty', null)

  /** Only a column that can be empty may be asked for nothing: elsewhere it is a forgotten value. */
  private equality(test: Test, value: unknown) {
    return value === undefined && this.column.initial === null ? this.raw(test, null) : this.test(test, value)
  }

  private test(test: Test, value: unknown) {
    const encoded = encode(this.column, value)
    if (encoded === null) throw new TypeError(`${this.column.name} is compared with nothing`)
    return this.raw(test, encoded)
  }

  private raw = (test: Test, value: SqlValue): Condition => ({ column: this.column.name, test, value })
}
