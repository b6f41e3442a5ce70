import { shallowReactive } from 'vue'
import type { Cancel, Disposable } from '#app/base/lifetime.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { painted } from '#app/kit/frames.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { identityOf } from '#app/kit/lists/row-keys.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import type { Live } from '#app/store/live-query.ts'

interface RecordQuery {
  limit(count: number): RecordQuery
  live(show: (records: DbMenstruation[]) => unknown): Live
}

/** With their answers, so many cards fill a screen. */
const screenful = 3

const nothing: Cancel = () => {}

const isSame = (one: readonly unknown[], other: readonly unknown[]) =>
  one.length === other.length && one.every((value, index) => value === other[index])

/** The records of one page as the database has them, read again after every change. */
export class DayRecords implements Disposable {
  records: readonly DbMenstruation[] = []
  isLoaded = false
  reading!: MoreRows
  readonly scroll = new ScrollController()
  private readonly query: () => RecordQuery
  private readonly loading = Promise.withResolvers<void>()
  private cancel = nothing
  private awaited?: DbMenstruation

  /** The question changes with time: what is today, and when it ends. */
  constructor(query: () => RecordQuery) {
    this.query = query
    const day = shallowReactive(this)
    day.read()
    return day
  }

  get loaded() {
    return this.loading.promise
  }

  /** Asks anew at once; a silent save wakes nobody. */
  read() {
    this.reading = new MoreRows(() => (this.isLoaded ? this.follow(this.query()) : this.begin()))
    void this.reading.load()
  }

  /** The rest of a long day waits until its first cards are painted. */
  private async begin() {
    const begun = this.follow(this.query().limit(screenful))
    const { cancel } = this
    await begun
    await painted()
    return this.cancel === cancel && this.follow(this.query())
  }

  private async follow(query: RecordQuery) {
    this.cancel()
    const live = query.live((records) => this.show(records))
    this.cancel = live
    await live.shown
    return false
  }

  private show(records: readonly DbMenstruation[]) {
    if (!isSame(records, this.records)) this.records = records
    this.isLoaded = true
    this.loading.resolve()
    void this.bringIntoView()
  }

  /** A new record needn't wait for the next answer, which will have it in the same place. */
  add(record: DbMenstruation) {
    if (!this.isLoaded || this.records.includes(record)) return
    const later = this.records.filter(({ date }) => date! > record.date!)
    this.records = [...later, record, ...this.records.slice(later.length)]
  }

  /** Shows the record's card to the reader, now or as soon as it is there. */
  reveal(record: DbMenstruation) {
    this.awaited = record
    return this.bringIntoView()
  }

  private bringIntoView() {
    const record = this.awaited
    if (!record || !this.records.includes(record)) return
    this.awaited = undefined
    return this.scroll.scrollToRow(identityOf(record))
  }

  dispose() {
    this.cancel()
    this.cancel = nothing
    this.loading.resolve()
  }
}
