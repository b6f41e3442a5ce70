import type { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { and, or } from '#app/store/condition.ts'

interface Way {
  /** Before the first one of the list. */
  isPrevious: boolean
}

const portion = 10

/** Some of the records that a query finds, the oldest first. The list grows at both ends. */
export class PhotoRecordList {
  private all: readonly DbMenstruation[]
  private readonly query: ReturnType<typeof dbMenstruations.where>

  constructor(query: PhotoRecordList['query'], all: readonly DbMenstruation[]) {
    this.query = query
    this.all = all
  }

  /** The whole list with further records at one end, or nothing when there are none. */
  async load({ isPrevious }: Way): Promise<readonly DbMenstruation[]> {
    const further = await this.find(isPrevious)
    if (!further.length) return []
    this.all = isPrevious ? [...further.reverse(), ...this.all] : [...this.all, ...further]
    return this.all
  }

  /** The nearest first. Several records may bear the same second. */
  private find(isPrevious: boolean) {
    const edge = this.all.at(isPrevious ? 0 : -1)!
    const date = edge.getDate()
    const others = this.query.limit(portion)
    return isPrevious
      ? others.where((row) => and(row.date.between('0', date), or(row.date.below(date), row.uuid.below(edge.uuid)))).sort('-date', '-uuid').find()
      : others.where((row) => and(row.date.atLeast(date), or(row.date.above(date), row.uuid.above(edge.uuid)))).sort('date', 'uuid').find()
  }
}
