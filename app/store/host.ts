/*
 * Takes messages from the connected ports and turns requests into calls on the one database. A
 * read or a reservation of ids is answered to its asker alone, while a procedure's changes also go
 * out to the other ports. An error travels back under the request's id, so that the asker can
 * match it.
 */
import { StorageError } from '#app/base/storage-error.ts'
import type { Database } from './database.ts'
import { DamagedFile } from './faults.ts'
import { NotYet } from './procedure.ts'
import type { FromDatabase, Port, Request, ToDatabase } from './protocol.ts'

/** Answers the ports of all threads, one request after the other, and tells every thread of each commit. */
export class DatabaseHost {
  private database: Database
  /**
   * The name each port gave in its hello, empty until then; it becomes the origin of the changes
   * that port makes.
   */
  private guests = new Map<Port, string>()
  private onDamage: () => void
  private isDamaged = false
  private stoppedFor?: string

  /** `onDamage` hears when a part of the file turns out to be unreadable. */
  constructor(database: Database, onDamage = () => {}) {
    this.database = database
    this.onDamage = onDamage
  }

  connect(port: Port) {
    this.guests.set(port, '')
    port.onmessage = ({ data }) => this.hear(port, data as ToDatabase)
  }

  close() {
    for (const port of this.guests.keys()) port.close()
    this.guests.clear()
    this.database.close()
  }

  /** Whoever wants to write gets the reason as an error; what was written can still be read. */
  stopWriting(reason: string) {
    this.stoppedFor = reason
  }

  private hear(port: Port, message: ToDatabase) {
    if ('hello' in message) this.guests.set(port, message.hello)
    else if ('connect' in message) this.connect(message.connect)
    else if ('goodbye' in message) this.guests.delete(port)
    else this.answer(port, message)
  }

  private answer(port: Port, request: Request) {
    try {
      this.serve(port, request)
    } catch (error) {
      const refuse = (error: unknown) => this.refuse(port, request, error)
      // The whole request runs again once the code is there. A procedure that threw was rolled
      // back, so nothing is written twice. Other requests may be answered in the meantime.
      if (error instanceof NotYet) error.ready.then(() => this.answer(port, request), refuse)
      else refuse(error)
    }
  }

  private refuse(port: Port, { id }: Request, error: unknown) {
    if (error instanceof DamagedFile) this.noteDamage()
    const { name, message } = error instanceof Error ? error : new Error(String(error))
    this.send(port, { id, error: message, name })
  }

  private noteDamage() {
    // Many requests can fail on the same damage; it is noted and told once.
    if (this.isDamaged) return
    this.isDamaged = true
    this.database.markDamaged()
    this.onDamage()
  }

  private serve(port: Port, request: Request) {
    const { id } = request
    if ('read' in request) return this.send(port, { id, result: this.database.read(request.read, request.selection) })
    if ('reserveIds' in request) return this.send(port, { id, result: this.database.takeIds(request.reserveIds) })
    // Stands below the reads and the reserved ids, so that these still work after writing has
    // stopped.
    if (this.stoppedFor) throw new StorageError(this.stoppedFor)
    const { result, changes } = this.database.run(request.run, request.args, this.guests.get(port) ?? '')
    const commit = { changes, silent: request.silent }
    this.send(port, { id, result, commit })
    // The asker got the commit together with its result, so it is left out here; a run that
    // changed nothing is not announced.
    for (const guest of this.guests.keys()) if (guest !== port && changes.length) this.send(guest, { commit })
  }

  private send(port: Port, message: FromDatabase) {
    port.postMessage(message)
  }
}
