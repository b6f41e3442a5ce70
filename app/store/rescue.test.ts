/*
 * Overwrites one page of a database file with zeros and checks what a rescue brings back. The
 * healthy file with its 1000 rows is written once, and each case damages its own copy, so no case
 * sees the harm done by another. What was rescued is then opened as an ordinary database and asked
 * for its rows and for a new id.
 */
import { closeSync, copyFileSync, mkdtempSync, openSync, writeSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeAll, expect, test } from 'vitest'
import { Database } from './database.ts'
import { NodeEngine } from './node-engine.ts'
import { rescue } from './rescue.ts'
import { diaries, Diary, newRow } from './testing/diary.ts'

const folder = mkdtempSync(join(tmpdir(), 'rescue-'))
const healthy = join(folder, 'healthy')
const count = 1000

beforeAll(() => {
  const database = new Database(new NodeEngine(healthy))
  database.run('saveRows', Array.from({ length: count }, (_, uuid) => newRow(Diary.example(uuid))), '')
  database.close()
})

/** Overwrites a page of a table or an index from some byte on. */
function damage(path: string, name: string, place: number, from: number) {
  const engine = new NodeEngine(path)
  // Ordered by path, the leaves of a table come in the order of the ids: place 0 holds the lowest,
  // -1 the highest.
  const pages = engine.all(`SELECT pgoffset, pgsize FROM dbstat WHERE name = ? AND pagetype = 'leaf' ORDER BY path`, [name])
  engine.close()
  const [offset, size] = pages.at(place) as [number, number]
  const file = openSync(path, 'r+')
  // The first `from` bytes stay: with 100, the page still has its header and looks like a leaf.
  writeSync(file, Buffer.alloc(size - from), 0, size - from, offset + from)
  closeSync(file)
}

test.for([
  { name: 'Diary', place: 0, lost: 10 },
  // Its rows answer with the id 0, also the last one of a portion.
  { name: 'Diary', place: 28, from: 100, lost: 10 },
  { name: 'Diary', place: -1, lost: 10 },
  { name: 'Diary(calendar,date)', place: 0, lost: 0 },
  { name: 'Diary.tags', place: 0, lost: 0 },
  { name: 'store', place: 0, lost: 0 },
])('damage to page $place of $name costs at most $lost rows, and no id comes again', async ({ name, place, lost, from = 0 }) => {
  const path = join(folder, `${name} ${place} ${from}`)
  copyFileSync(healthy, path)
  damage(path, name, place, from)
  const fresh = new NodeEngine(`${path} rescued`)
  await rescue(new NodeEngine(path), fresh)

  const database = new Database(fresh)
  const found = database.read(diaries.where(({ tags }) => tags.hasStart('tag')).data, { rows: true })
  expect(found.length).toBeGreaterThanOrEqual(count - lost)
  // The rescue skips 10000 ids past the highest it finds.
  expect(database.takeIds(1)).toBeGreaterThan(count)
})
