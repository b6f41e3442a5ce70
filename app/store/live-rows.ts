import { WeakValues } from '#app/base/weak-values.ts'
import { memoryOf, type Row } from './row.ts'
import { createRow, refreshRow, type RowValues } from './row-values.ts'
import type { Schema } from './schema.ts'

/** The one object that stands for each stored row, as long as somebody holds it. */
export class LiveRows {
  private objects = new WeakValues<number, Row>()
  private schema: Schema

  constructor(schema: Schema) {
    this.schema = schema
  }

  get(localId: number) {
    return this.objects.get(localId)
  }

  /** The row's object, brought up to date or made. */
  receive(values: RowValues): Row {
    const known = this.get(values[0] as number)
    if (!known) return this.add(createRow(this.schema, values))
    refreshRow(this.schema, known, values)
    return known
  }

  add(row: Row) {
    if (this.get(row.localId)) return row
    this.objects.set(row.localId, row)
    return row
  }

  /** The object stays as it is; saving it again makes a new row. */
  forget(localId: number) {
    const row = this.get(localId)
    if (row) memoryOf(row).stored = undefined
    this.objects.delete(localId)
  }
}
