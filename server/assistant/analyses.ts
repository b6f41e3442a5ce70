import { isDeepStrictEqual } from 'node:util'
import { traceOf } from '../refusal.ts'
import type { Server } from '../server.ts'
import type { Accepted } from '../sync/accept.ts'
import { commit } from '../sync/feed.ts'
import { rowWithId } from '../sync/rows.ts'
import { saveRow } from '../sync/save-row.ts'
import { revise, type Version } from '../sync/versions.ts'
import { sleep } from '../world.ts'
import { type Analysis, answer } from './answer.ts'
import { writing } from './pieces.ts'
import { findInPrivate } from './record-findings.ts'
import { attributesOf, readRecord, themesIn } from './record-text.ts'
import { wishesOf } from './wishes.ts'

const nextTry = 10_000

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

  cancel(deviceId: number, uuid: number) {
    for (const [key, it] of this.running) if (it.deviceId === deviceId && it.uuid === uuid) this.running.delete(key)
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

interface Hearer {
  deviceId: number
  tell: (text: string) => void
  /** What was said before, and still holds: it isn't told again. */
  earlier?: Analysis
}

/** Tells the answer piece by piece ("T:" opens a paragraph), then puts it into the record, whatever was written there meanwhile. */
export async function analyse(server: Server, reading: Reading, { deviceId, tell, earlier }: Hearer) {
  const { goesOn, end } = server.analyses.begin(reading, deviceId)
  const analysis = earlier ?? answer(readRecord(reading.version), wishesOf(server, reading.calendarId))
  if (reading.id === undefined) Object.assign(analysis, findInPrivate(server, reading.calendarId, reading.version))
  tell('R:')
  for (const [index, paragraph] of (earlier ? [] : analysis.Context.split('\n\n')).entries()) {
    let opening = index ? 'T:' : ''
    for await (const piece of writing(server.world, paragraph)) {
      if (!goesOn()) return undefined
      tell(opening + piece)
      opening = ''
    }
  }
  tell(`D:${analysis.Context}`)
  for (; goesOn(); await sleep(server.world, nextTry)) {
    if (!isKept(server, reading, analysis)) continue
    end()
    return analysis
  }
  return undefined
}

/** Every phone of the family waits for the answer: while nothing can be stored it isn't given up. */
function isKept(server: Server, { id }: Reading, analysis: Analysis) {
  try {
    if (id !== undefined) keep(server, id, analysis)
    return true
  } catch (error) {
    server.world.log(`an answer waits until it can be stored: ${traceOf(error)}`)
    return false
  }
}

/** What was said about the very same words, tags and photos. */
export function earlierAnswer({ before, version }: Accepted) {
  const earlier = before && (attributesOf(before).GptAnalyzeResults as Analysis | undefined)
  const isWhole = earlier?.Context && !earlier.isProgress
  return isWhole && isDeepStrictEqual(readRecord(before!), readRecord(version)) ? earlier : undefined
}

/** Told to every phone, the sender's too: so its row gets its server id. */
function keep(server: Server, rowId: number, analysis: Analysis) {
  commit(server, 0, () => {
    const row = rowWithId(server, rowId)
    if (!row || row.version.is_delete) return
    analysis.Classification = themesIn(row.version)
    const attribute = { ...attributesOf(row.version), GptAnalyzeResults: analysis }
    saveRow(server, { ...row, version: revise(row.version, { attribute: JSON.stringify(attribute) }) })
  })
}
