/*
 * Checks where findFont looks for a font and what it keeps, by replacing fetch and noting who is
 * asked. The server comes first and the app's own file second.
 */
import { readFile } from 'node:fs/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findFont } from './find-font.ts'
import { appFont } from './font-source.ts'

const whole = await readFile('public/assets/fonts/NotoSansSC-Regular.ttf')
/** What the server and the app's own files answer; nothing without a network. */
let answers: { server?: BodyInit; app?: BodyInit }
let asked: string[]

beforeEach(() => {
  asked = []
  vi.stubGlobal('location', new URL('http://here'))
  vi.stubGlobal('fetch', async (address: string) => {
    // Whatever isn't the app's own font file counts as a question to the server.
    const place = address === appFont.address ? 'app' : 'server'
    asked.push(place)
    // Real fetch also rejects with a TypeError when there is no network.
    if (!answers[place]) throw new TypeError('Failed to fetch')
    return new Response(answers[place])
  })
})

afterEach(() => vi.unstubAllGlobals())

/**
 * Arrives with status 200, so only its content shows that it is no font.
 */
const loginPage = '<!doctype html><title>请先登录网络</title>'

test('without any font there is an error, and what came in its place is not kept', async () => {
  answers = { server: loginPage, app: loginPage }
  for (const _ of [1, 2]) await expect(findFont()).rejects.toThrow('还没有中文字体')
  expect(asked).toEqual(['server', 'app', 'server', 'app'])
})

test('the app’s font stands in for a broken one, until the server’s arrives and is kept', async () => {
  for (const broken of [whole.subarray(0, whole.length / 2), loginPage, undefined]) {
    answers = { server: broken, app: whole }
    expect((await findFont()).hasGlyphForCodePoint('叶'.codePointAt(0)!)).toBe(true)
  }
  // The app is asked just once: its font serves the later rounds too, while the server is tried
  // again each time.
  expect(asked).toEqual(['server', 'app', 'server', 'server'])
  answers = { server: whole }
  await findFont()
  answers = {}
  await findFont()
  // The fifth question brought the server's font; the last call asks nobody.
  expect(asked).toHaveLength(5)
})
