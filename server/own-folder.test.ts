/*
 * Runs servers on one data folder to check that its lock keeps a second one out and ends with the
 * process that holds it.
 */
import { execFile } from 'node:child_process'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, onTestFinished, test, vi } from 'vitest'
import { System } from '#tests/support/system.ts'

test('a second server on the same data says what to do; after a crash of the first one starts at once', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'system-'))
  writeFileSync(join(folder, 'importmap.json'), '{}')
  // With this set, the second server takes the folder as its app instead of building one first.
  vi.stubEnv('APP_DIR', folder)
  const system = new System(folder, {})
  onTestFinished(() => system.close())
  await system.start()
  const second = promisify(execFile)(process.execPath, ['server/main.ts'], { env: { ...process.env, PORT: '0', DATA_DIR: folder } })
  await expect(second).rejects.toMatchObject({ code: 1, stderr: expect.stringMatching(/^Another server works with .+ set DATA_DIR.+\n$/) })
  // A killed process can't clean up after itself, so this start succeeds only if the lock went
  // with it.
  await system.restart('SIGKILL')
})
