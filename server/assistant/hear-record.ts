/*
 * Gives words to a record that has a sound file but no text: the sound is read whole, `mind.hear`
 * makes text of it, the listener is told it after `C:`, and then it is stored. Since hearing takes
 * time, `addWords` looks the row up anew and leaves deleted rows and those with text as they are.
 */
import { fileLength, readFile, readFileName } from '../files/file-parts.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { rowWithId } from '../sync/rows.ts'
import type { Reading } from './analyses.ts'
import type { Mind } from './mind.ts'
import { recordingOf, textOf, withText } from './record-text.ts'
import { longestRecording } from './recording.ts'
import { saveAnew } from './save-record.ts'

/**
 * Milliseconds, so two minutes for one recording.
 */
const patience = 120_000

interface Listener {
  mind: Mind
  tell(text: string): void
}

/** What nobody could understand while it was spoken is heard now; the record then has its words. */
export async function hearRecord(author: Author, reading: Reading, { mind, tell }: Listener): Promise<Reading> {
  const { server } = author
  const { id, version } = reading
  const key = readFileName(recordingOf(version))
  if (id === undefined || textOf(version).trim() || !key || !mind.hear) return reading
  const length = fileLength(server, key)
  refuseUnless(length, '录音还没有传到')
  // A recording over the limit isn't read into memory; its record goes on without words.
  if (length > longestRecording) return reading
  const wave = Buffer.concat([...readFile(server, key, 0, length)])
  const text = await mind.hear(author, wave, patience)
  refuseUnless(text, '没有听清录音里的话')
  tell(`C:${text}`)
  return commit(server, 0, () => addWords(server, id, text)) ?? reading
}

/** Unless somebody has written them meanwhile. */
function addWords(server: Server, id: number, text: string) {
  const row = rowWithId(server, id)
  if (!row || row.version.is_delete || textOf(row.version)) return row
  return saveAnew(server, row, withText(row.version, text))
}
