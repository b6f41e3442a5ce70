import type { Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'

interface Running {
  /** Missing for a record that isn't kept here. */
  rowId?: number
  uuid: number
  deviceId: number
  /** The device was told to wait for the row. */
  isAwaited: boolean
}

/** The records that the assistant is reading just now, and those that a phone still waits for. */
export class Analyses {
  private running = new Map<unknown, Running>()
  private finished: Running[] = []
  private readonly toFail = new Set<number>()

  /** A record that is read again is read from the beginning. */
  begin({ id, uuid }: Reading, deviceId: number) {
    const key = id ?? `${deviceId} ${uuid}`
    const running = { rowId: id, uuid, deviceId, isAwaited: false }
    this.running.set(key, running)
    const goesOn = () => this.running.get(key) === running
    const end = () => {
      if (running.isAwaited) this.finished.push(running)
      if (goesOn()) this.running.delete(key)
    }
    return { goesOn, end }
  }

  isRunning(rowId: number) {
    return this.running.has(rowId)
  }

  cancel({ database: { sql } }: Server, deviceId: number, uuid: number) {
    for (const [key, it] of this.running) {
      if (it.deviceId !== deviceId || it.uuid !== uuid) continue
      this.running.delete(key)
      sql.run`DELETE FROM unanswered WHERE row_id = ${it.rowId ?? 0}`
    }
  }

  cancelAll() {
    this.running.clear()
  }

  /** The user's next record can't be read, so that one sees what the app then does. */
  failNext(userId: number) {
    this.toFail.add(userId)
  }

  takeFailure(userId: number) {
    return this.toFail.delete(userId)
  }

  /** Names a row that the device should ask for. */
  await(deviceId: number) {
    const running = this.running.values().find((it) => it.deviceId === deviceId && it.rowId !== undefined)
    if (running) running.isAwaited = true
    return running
  }

  takeFinished(deviceId: number) {
    const taken = this.finished.filter((it) => it.deviceId === deviceId)
    this.finished = this.finished.filter((it) => it.deviceId !== deviceId)
    return taken.flatMap(({ rowId }) => rowId ?? [])
  }
}

/** A record, whether it is kept here or not. */
export interface Reading {
  id?: number
  uuid: number
  calendarId: number
  version: Version
}
