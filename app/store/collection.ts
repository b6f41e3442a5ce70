import type { Cancel } from '#app/base/lifetime.ts'
import { ColumnTests, type Tests } from './condition.ts'
import { connection } from './connection.ts'
import { Query, type Where } from './query.ts'
import type { Row } from './row.ts'
import { Schema, type Definition } from './schema.ts'
import type { Change } from './protocol.ts'

const collections = new Map<string, Collection>()

/** All rows of one class. */
export class Collection<T extends Row = Row, K extends string & keyof T = never> extends Schema<T> {
  private columnTests?: Tests<T, K>

  where(...conditions: Where<T, K>[]): Query<T, K> {
    return new Query<T, K>(this, { collection: this.name, where: [], sort: [] }).where(...conditions)
  }

  async get(localId: number): Promise<T | undefined> {
    return (await this.getMany([localId]))[0]
  }

  /** In the order of the ids; one that isn't stored leaves a gap. */
  getMany(localIds: readonly number[]): Promise<(T | undefined)[]> {
    return connection().getMany(this, localIds)
  }

  /** Takes rows out of the file; a record that other devices know is marked as deleted instead. */
  remove(localIds: readonly number[], options: { silent?: boolean } = {}): Promise<void> {
    return connection().remove(this.name, localIds, options)
  }

  /** Hears of every change that isn't silent, from whatever thread, once rows and mirrors hold it. */
  watch(hear: (change: Change) => void): Cancel {
    return connection().watch(this.name, hear)
  }

  get tests(): Tests<T, K> {
    return (this.columnTests ??= Object.fromEntries(
      ['localId', ...this.columns.map(({ name }) => name)].map((name) => [name, new ColumnTests(this.column(name))]),
    ) as unknown as Tests<T, K>)
  }
}

type Stored<C> = string & keyof C

/** Declares which fields of a class are stored. Columns, indexes and collections may be added, never taken away. */
export function defineCollection<T extends Row, const C extends Definition<T, string>['columns']>(
  definition: Omit<Definition<T, Stored<C>>, 'columns'> & { columns: C },
): Collection<T, Stored<C> & keyof T> {
  const collection = new Collection<T, Stored<C> & keyof T>(definition as unknown as Definition<T, string>)
  collections.set(collection.name, collection as unknown as Collection)
  return collection
}

export const allCollections = (): ReadonlyMap<string, Collection> => collections

export function collectionNamed(name: string): Collection {
  const collection = collections.get(name)
  if (!collection) throw new Error(`There is no collection ${name}`)
  return collection
}

export const collectionOf = (row: Row) => collectionNamed((row.constructor as typeof Row & { typeName: string }).typeName)
