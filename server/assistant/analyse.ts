import { isDeepStrictEqual } from 'node:util'
import { explain, Refusal, refuseUnless, traceOf } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import type { Accepted } from '../sync/accept.ts'
import { commit } from '../sync/feed.ts'
import { rowWithId } from '../sync/rows.ts'
import { saveRow } from '../sync/save-row.ts'
import { revise } from '../sync/versions.ts'
import { sleep, type World } from '../world.ts'
import type { Reading } from './analyses.ts'
import { type Analysis, analysisOf, type Answer } from './answer.ts'
import { withAttributes } from './found-fields.ts'
import { hearRecord } from './hear-record.ts'
import { type Mind, mindFor } from './mind.ts'
import { takeNotes } from './notes.ts'
import { inParagraphs, writing } from './pieces.ts'
import { findInPrivate, wordsFor } from './record-findings.ts'
import { attributesOf, readRecord, themesIn } from './record-text.ts'
import { wishesOf } from './wishes.ts'

const nextTry = 10_000
const nextSign = 10_000

interface Hearer {
  deviceId: number
  tell: (text: string) => void
  /** What was said before, and still holds: it isn't told again. */
  earlier?: Analysis
}

/**
 * Tells the answer piece by piece, then puts it into the record, whatever was written there meanwhile. Notes are taken at the
 * same time, and stored apart. Gives both, or nothing when the record is read anew or not at all.
 */
export async function analyse(author: Author, sent: Reading, { deviceId, tell, earlier }: Hearer) {
  const { server } = author
  const { goesOn, end } = server.analyses.begin(sent, deviceId)
  const mind = mindFor(author, { mode: sent.version.storage_mode, calendarId: sent.calendarId })
  const cancelSigns = giveSigns(server.world, tell)
  try {
    tell('R:')
    refuseUnless(!server.analyses.takeFailure(author.userId), '叶叶没有读懂这条记录，请稍后再试')
    const reading = await hearRecord(author, sent, { mind, tell })
    const notes = earlier ? undefined : takeNotes(author, reading, mind)
    const said = earlier ?? (await say(author, reading, { mind, tell, goesOn }))
    if (goesOn()) tell(`D:${said.Context}`)
    const analysis = earlier ?? analysisOf(said, notes!.impression)
    // Every phone of the family waits for it: while nothing can be stored it isn't given up.
    while (goesOn() && !isKept(server, sent, analysis)) await sleep(server.world, nextTry)
    await notes?.areTaken
    if (!goesOn()) return undefined
    const row = sent.id === undefined ? undefined : rowWithId(server, sent.id)
    if (row) return attributesOf(row.version).GptAnalyzeResults as Analysis
    return { ...analysis, ...notes?.impression, ...findInPrivate(server, sent.calendarId, notes?.version ?? sent.version) }
  } catch (error) {
    const reason = explain(error, 'an answer', server.world)
    if (goesOn()) isKept(server, sent, { Error: reason, isProgress: false })
    throw new Refusal(reason)
  } finally {
    cancelSigns()
    end()
  }
}

/** A phone takes a record back when it hears nothing of it for half a minute. */
function giveSigns(world: World, tell: Hearer['tell']) {
  let cancel = world.after(nextSign, function again() {
    tell('')
    cancel = world.after(nextSign, again)
  })
  return () => cancel()
}

type Telling = Pick<Hearer, 'tell'> & { mind: Mind; goesOn(): boolean }

/** Where the answer breaks off what was said stays, with the reason. A private record needs what else was found, also without an answer. */
async function say(author: Author, { id, calendarId, version }: Reading, { mind, tell, goesOn }: Telling): Promise<Answer> {
  const { server } = author
  const answer: Answer = { Context: '', Error: null }
  const record = readRecord(version)
  if (!record.wantsAnswer || !wishesOf(server, calendarId).echo) return answer
  const words = mind.answer(author, record, wordsFor(server, calendarId, version))
  try {
    for await (const piece of inParagraphs(writing(server.world, words))) {
      if (!goesOn()) break
      tell(piece)
      answer.Context += piece.replace(/^T:/, '\n\n')
    }
  } catch (error) {
    if (!answer.Context && id !== undefined) throw error
    answer.Context &&= `${answer.Context}……`
    answer.Error = explain(error, 'an answer', server.world)
  }
  return answer
}

/** Told to every phone, the sender's too: so its row gets its server id. */
function isKept(server: Server, { id }: Reading, analysis: Partial<Analysis>) {
  if (id === undefined) return true
  try {
    commit(server, 0, () => {
      server.database.sql.run`DELETE FROM unanswered WHERE row_id = ${id}`
      const row = rowWithId(server, id)
      if (!row || row.version.is_delete) return
      const { GptAnalyzeResults: before } = attributesOf(row.version)
      const whole = { ...Object(before), ...analysis, Classification: themesIn(row.version) }
      saveRow(server, { ...row, version: revise(row.version, withAttributes(row.version, { GptAnalyzeResults: whole })) })
    })
    return true
  } catch (error) {
    server.world.log(`an answer waits until it can be stored: ${traceOf(error)}`)
    return false
  }
}

/** What was said about the very same words, tags and photos. */
export function earlierAnswer({ before, version }: Accepted) {
  const earlier = before && (attributesOf(before).GptAnalyzeResults as Analysis | undefined)
  const isWhole = earlier?.Context && !earlier.Error && !earlier.isProgress
  return isWhole && isDeepStrictEqual(readRecord(before!), readRecord(version)) ? earlier : undefined
}

/** Those that the last run of the server has left: of each user one after the other, as they may be long. */
export function answerTheRest(server: Server) {
  const rows = server.database.sql.all`SELECT id, content ->> 'user_id' AS user_id FROM unanswered JOIN rows ON id = row_id`
  for (const [userId, own] of Map.groupBy(rows, ({ user_id }) => Number(user_id)))
    void answerEach({ server, userId }, own.map(({ id }) => Number(id)))
}

async function answerEach(author: Author, ids: number[]) {
  for (const id of ids) {
    const row = isLeft(author.server, id) && rowWithId(author.server, id)
    // Why it failed stands in the record.
    if (row && !row.version.is_delete) await analyse(author, row, { deviceId: 0, tell() {} }).catch(() => {})
  }
}

/** Meanwhile a phone may have asked for it again, or cancelled it. */
const isLeft = ({ database, analyses }: Server, id: number) =>
  database.isOpen && !analyses.isRunning(id) && !!database.sql.get`SELECT 1 FROM unanswered WHERE row_id = ${id}`
