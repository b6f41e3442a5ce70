import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** Types what the assistant writes into the record, whose card shows it as it grows. */
export class Reply {
  private readonly record: DbMenstruation
  private isBegun = false

  constructor(record: DbMenstruation) {
    this.record = record
  }

  /** The first two characters may say what the rest is. */
  hear(text: string) {
    const rest = text.slice(2)
    if (text === 'R:') this.isBegun = false
    else if (text.startsWith('C:')) this.correct(rest)
    else if (text.startsWith('D:')) this.record.isReplyDone = true
    else if (text.startsWith('T:')) this.write(`\n\n${rest}`)
    else this.write(text)
  }

  private correct(text: string) {
    if (text) this.record.voiceRecordContext.say = text
  }

  private write(piece: string) {
    const { record } = this
    const results = record.analyzeResults
    // A finished answer may already have come with the server's version of the record.
    if (!results?.isProgress) return
    if (!this.isBegun) Object.assign(results, { context: '' })
    if (!this.isBegun) record.isReplyDone = false
    this.isBegun = true
    if (!record.isReplyDone) results.context += piece
  }
}
