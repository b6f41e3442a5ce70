import type { ChildProcess } from 'node:child_process'
import { once, EventEmitter } from 'node:events'
import { createInterface } from 'node:readline'

/** What a server process prints, line by line. */
export class Output {
  readonly lines: string[] = []
  private readonly unread: string[] = []
  private readonly news = new EventEmitter()
  private hasEnded = false

  follow(server: ChildProcess) {
    this.hasEnded = false
    for (const stream of [server.stdout!, server.stderr!]) {
      createInterface(stream).on('line', (line) => this.add(line))
    }
    server.on('close', (code, signal) => {
      this.hasEnded = true
      this.add(`server ended (${signal ?? code})`)
    })
  }

  /** Waits for a line that matches, and takes it, so that the next call finds the next one. */
  async next(pattern: RegExp): Promise<RegExpMatchArray> {
    for (;;) {
      const index = this.unread.findIndex((line) => pattern.test(line))
      if (index >= 0) return this.unread.splice(index, 1)[0]!.match(pattern)!
      if (this.hasEnded) throw new Error(this.lines.join('\n'))
      await once(this.news, 'line')
    }
  }

  private add(line: string) {
    this.lines.push(line)
    this.unread.push(line)
    this.news.emit('line')
  }
}
