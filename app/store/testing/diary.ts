import { defineCollection } from '../collection.ts'
import { Row } from '../row.ts'

/** A record class with every kind of column. */
export class Diary extends Row {
  static readonly typeName = 'Diary'
  uuid = 0
  calendar = 0
  title = ''
  isDone = false
  weight?: number
  date?: string
  attribute = '{}'
  tags: string[] = []

  get words() {
    return [this.title, ...this.tags]
  }
}

export const diaries = defineCollection({
  type: Diary,
  columns: {
    uuid: 'int',
    calendar: 'int',
    title: 'text',
    isDone: 'bool',
    weight: 'real',
    date: 'time',
    attribute: 'json',
    tags: 'list',
    words: 'list',
  },
  derived: ['words'],
  unique: [['calendar', 'uuid']],
  indexes: [['calendar', 'date']],
})
