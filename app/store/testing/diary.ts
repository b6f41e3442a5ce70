/*
 * Defines a record class and its collection, with example rows computed from a number alone, so
 * that the same `uuid` gives equal contents each time. The getters `words` and `amounts` are
 * declared as derived lists and follow from the other fields.
 */
import { defineCollection } from '../collection.ts'
import { Row } from '../row.ts'
import { valuesOf, writeOf } from '../row-values.ts'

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

  static example(uuid: number) {
    // Number 25 gives day 26 of January at hour 1, so its date becomes "2020-01-26
    // 01:00:00.000000".
    const day = new Date(Date.UTC(2020, 0, 1 + (uuid % 2000), uuid % 24)).toISOString().slice(0, 19).replace('T', ' ')
    return Diary.of({
      uuid,
      calendar: uuid % 3,
      title: `第${uuid}天，奶奶带宝宝去公园散步，`.repeat(10),
      date: `${day}.000000`,
      attribute: `{"mood":${uuid % 10},"parent_id_index":${uuid % 7}}`,
      tags: [`tag${uuid % 50}`, uuid % 4 ? 'voice_record' : 'calendar_journal'],
    })
  }

  get words() {
    return [this.title, ...this.tags]
  }

  get amounts() {
    // A weight of 3.5 gives the text ["weight",3.5] twice, so the list holds equal elements;
    // without a weight it is empty.
    return this.weight === undefined ? [] : ['morning', 'evening'].map(() => JSON.stringify(['weight', this.weight]))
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
    amounts: 'list',
  },
  derived: ['words', 'amounts'],
  unique: [['calendar', 'uuid']],
  indexes: [['calendar', 'date']],
})

/** What a save of a new row sends. */
export const newRow = (row: Diary) => writeOf(diaries as never, row, valuesOf(diaries as never, row), {})
