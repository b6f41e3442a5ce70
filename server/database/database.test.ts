import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { Database } from './database.ts'
import { schemaSteps } from './schema.ts'

test('what the first server stored is still there but for what was deleted, and its phones stay logged in', () => {
  const folder = mkdtempSync(join(tmpdir(), 'database-'))
  const path = join(folder, 'server.db')
  const old = new DatabaseSync(path)
  old.exec(`${schemaSteps[0]}
    INSERT INTO devices (id, uuid, public_key) VALUES (7, 'phone', 'key');
    INSERT INTO users (id, record) VALUES (3, '{}');
    INSERT INTO sessions VALUES (7, 3, 'print');
    INSERT INTO rows VALUES (5, 'DbTags', 1, 0, 9, '2024', '2024', '{}');
    INSERT INTO file_parts VALUES (3, 57, 0, 0, x'01'), (3, 57, 1, 0, x'0203');
    INSERT INTO settings VALUES ('a word', '秘密'); DELETE FROM settings`)
  old.close()
  const isReadable = () => readFileSync(path).includes('秘密')
  expect(isReadable()).toBe(true)

  const database = new Database(path)
  database.cleanUnusedSpace()
  expect(isReadable()).toBe(false)
  const { sql } = database
  expect(sql.all`SELECT uuid, user_id FROM sessions JOIN devices ON id = device_id`).toEqual([{ uuid: 'phone', user_id: 3 }])
  expect(sql.get`SELECT kind, uuid FROM rows WHERE id = 5`).toEqual({ kind: 'DbTags', uuid: 9 })
  expect(sql.all`SELECT bytes FROM file_parts JOIN file_versions USING (user_id, number) WHERE version = whole`).toEqual([{ bytes: Uint8Array.of(1) }])
  expect(sql.all`PRAGMA foreign_key_check`).toEqual([])
  rmSync(folder, { recursive: true })
})

test('a page that can’t be read costs whoever asks for it, and nobody else', () => {
  const folder = mkdtempSync(join(tmpdir(), 'database-'))
  const path = join(folder, 'server.db')
  const whole = new Database(path)
  for (let name = 10; name < 50; name++) whole.sql.run`INSERT INTO settings VALUES (${`name ${name}`}, ${'长'.repeat(1000)})`
  whole.close()
  const bytes = readFileSync(path)
  const start = Math.floor(bytes.indexOf('name 10') / 4096) * 4096
  writeFileSync(path, bytes.fill(0, start, start + 4096))

  const database = new Database(path)
  const read = (name: string) => database.transaction(() => [...database.sql.iterate`SELECT * FROM settings WHERE name = ${name}`])
  expect(() => read('name 10')).toThrow('malformed')
  expect(read('name 49')).toHaveLength(1)
  expect(database.lightly(() => database.sql.get`SELECT count(*) AS users FROM users`)).toEqual({ users: 0 })
  database.close()
  rmSync(folder, { recursive: true })
})
