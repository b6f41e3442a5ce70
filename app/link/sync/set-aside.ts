import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'

/** A row from the server that this version of the app can't read. It is tried again at each start. */
export class SetAsideRow extends Row {
  static readonly typeName = 'SetAsideRow'
  table = ''
  remoteId = 0
  /** The row's JSON as it came. */
  content = ''
  error = ''
}

export type UnreadableRow = Pick<SetAsideRow, 'remoteId' | 'content' | 'error'>

export const setAsideRows = defineCollection({
  type: SetAsideRow,
  columns: { table: 'text', remoteId: 'int', content: 'text', error: 'text' },
  unique: [['table', 'remoteId']],
})
