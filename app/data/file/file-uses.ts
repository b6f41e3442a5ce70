/*
 * Finds out whether a file is still named somewhere in the store, by a text search through the
 * collections other than that of the file records. The searched text is user and number with the
 * dot behind them, "88-57.", so number 5 isn't taken for 57.
 */
import { allCollections, type Collection } from '#app/store/collection.ts'
import { or, type Condition } from '#app/store/condition.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Column } from '#app/store/schema.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { DbFileInfo } from './db-file-info.ts'

/** Whether any living entry, draft or profile names the file. Entries come and go, so nobody keeps a list of them. */
export const isFileUsed = defineProcedure('isFileUsed', (tx, { userId, uniqueNumber }: { userId: number; uniqueNumber: number }) =>
  [...allCollections().values()]
    .filter(({ name }) => name !== DbFileInfo.typeName)
    .some((collection) => names(tx, collection, `${userId}-${uniqueNumber}.`)),
)

function names(tx: Transaction, collection: Collection, file: string) {
  const texts = collection.fields.filter(({ kind }) => kind === 'text' || kind === 'json' || kind === 'list')
  const naming = collection.where((row) => or(...texts.map((column) => holds(row, column, file))))
  // Rows marked as deleted don't keep a file in use; where a collection has no such mark, each row
  // counts.
  const canDie = collection.fields.some((column) => column.name === 'isDelete')
  return texts.length > 0 && tx.count(canDie ? naming.where({ isDelete: false }) : naming) > 0
}

function holds(row: object, { name, kind }: Column, text: string): Condition {
  const column = (row as Record<string, Record<string, (text: string) => Condition>>)[name]!
  // Relies on the filter by kind in names(): a list is searched inside its parts.
  return kind === 'list' ? column.hasPart!(text) : column.contains!(text)
}
