import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** Types what the assistant writes into the record, whose card shows it as it grows. */
export class Reply {
  private readonly record: DbMenstruation
  private text = ''

  constructor(record: DbMenstruation) {
    this.record = record
  }

  /** The first two characters may say what the rest is. */
  hear(text: string) {
    const rest = text.slice(2)
    if (text === 'R:') this.begin()
    else if (text.startsWith('C:')) this.correct(rest)
    else if (text.startsWith('D:')) this.record.isReplyDone = true
    else if (text.startsWith('T:')) this.write(`\n\n${rest}`)
    else this.write(text)
  }

  /** Also once more, when a version has come from the server that doesn't have it yet; it may as well have the whole answer. */
  show() {
    const { analyzeResults: results } = this.record
    if (this.text && results?.isProgress) results.context = this.text
  }

  /** What was answered earlier stands until the first new word. */
  private begin() {
    this.text = ''
    this.record.isReplyDone = false
  }

  private correct(text: string) {
    if (text) this.record.voiceRecordContext.say = text
  }

  private write(piece: string) {
    if (this.record.isReplyDone) return
    this.text += piece
    this.show()
  }
}
