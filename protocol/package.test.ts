/*
 * Checks the format of a package entry by writing two batches with writeEntry and reading them
 * back with readEntry, whole and damaged. The cases tell a clean end from a failure: the word
 * "end" follows the table names only if the reader finished without throwing.
 */
import { expect, test } from 'vitest'
import { toUtf8 } from './bytes.ts'
import type { SyncBatch } from './names.ts'
import { readEntry, writeEntry } from './package.ts'

const batch = (table: string): SyncBatch => ({
  table,
  upload_files: null,
  data: [{ name: '日记' }],
  error: null,
  last_id: 9,
  total_number: 1,
})

const batches = [batch('DbTags'), batch('DbComments')]
const entry = writeEntry(batches)

async function read(bytes: Uint8Array, chunk = bytes.length || 1) {
  const tables: string[] = []
  const chunks = Array.from({ length: Math.ceil(bytes.length / chunk) }, (_, i) => bytes.slice(i * chunk, (i + 1) * chunk))
  try {
    for await (const { table } of readEntry(chunks)) tables.push(table)
    return [...tables, 'end']
  } catch {
    return tables
  }
}

test('an entry starts with its mark and the length of its first batch', () => {
  const length = toUtf8(JSON.stringify(batches[0])).length
  // The mark and the length stand low byte first. The length counts UTF-8 bytes, not characters,
  // and stays below 256 here, so its upper three bytes are 0.
  expect([...entry.subarray(0, 8)]).toEqual([0x78, 0x56, 0x34, 0x12, length, 0, 0, 0])
})

test.each([
  ['whole', entry, ['DbTags', 'DbComments', 'end']],
  ['empty', new Uint8Array(), ['end']],
  ['without batches', entry.subarray(0, 4), ['end']],
  ['cut within a batch', entry.subarray(0, -1), ['DbTags']],
  ['cut within a length', entry.subarray(0, writeEntry([batches[0]!]).length + 2), ['DbTags']],
  ['with another mark', entry.toReversed(), []],
])('tells how an entry ends that is %s', async (_, bytes, tables) => {
  expect(await read(bytes)).toEqual(tables)
  // Slices of 3 bytes split the mark and the lengths, so the reader has to join chunks.
  expect(await read(bytes, 3)).toEqual(tables)
})
