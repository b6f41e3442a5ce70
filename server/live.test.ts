/*
 * Checks against Vite's resolved serve configuration which files below the working directory the
 * development server hands out by path.
 */
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { isFileServingAllowed, resolveConfig } from 'vite'

test.each([
  ['app/shell/main.ts', true],
  ['.data/server.db', false],
  ['.data/backup.db', false],
])('whoever opens the app from its sources may fetch %s: %s', async (path, mayFetch) => {
  expect(isFileServingAllowed(await resolveConfig({}, 'serve'), `/@fs${resolve(path)}`)).toBe(mayFetch)
})
