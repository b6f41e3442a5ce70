/*
 * Tests the loading of fonts against a faked socket, fetch, FontFace and document, while the store
 * and the marking of downloaded fonts are the real ones. Most steps set an offer, ask for the list
 * so that it lands in the cache, and then load from offeredFonts. The maps in fonts.ts outlive a
 * test and beforeEach doesn't empty them, so each test needs font codes of its own.
 */
import { shallowReactive, watchEffect } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { askForFonts, loadFont, offeredFonts, showFont } from './fonts.ts'
import { FontsResponse } from './messages.ts'

setObserve(shallowReactive)

const socket = WebSocketController.businessInstance
const shown: string[] = []

class StandIn {
  readonly family: string
  readonly bytes: ArrayBuffer

  constructor(family: string, bytes: ArrayBuffer) {
    this.family = family
    this.bytes = bytes
  }

  async load() {
    // Refuses like a browser given bytes that are no font, so load() in fonts.ts fails before it
    // writes a file.
    if (new TextDecoder().decode(this.bytes) !== 'font') throw new Error('no font')
    return this
  }
}

/** The server offers these fonts, at these addresses. */
const offer = (fonts: Record<string, unknown>) =>
  vi.spyOn(socket, 'sendAsync').mockImplementation(async () => FontsResponse.fromJson({ fonts }) as never)

const font = (code: string, url: string) => ({ [code]: { code, url } })
const here = () => offeredFonts().map(({ code, isDownload }) => [code, isDownload])

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  shown.length = 0
  vi.stubGlobal('FontFace', StandIn)
  vi.stubGlobal('document', { fonts: { add: ({ family }: StandIn) => shown.push(family) } })
  // The ending of the address alone decides the content; the sign-in page also comes with status
  // 200.
  vi.stubGlobal('fetch', async (url: string) => new Response(url.endsWith('.woff2') ? 'font' : 'Sign in'))
  socket.status = 'connected'
})

test('a font that is here stays known with every new list, as long as its address is the same', async () => {
  // The entry 7 is no map, so FontsResponse.fromJson drops it and the other two remain.
  offer({ ...font('song', 'a/song.woff2'), ...font('kai', 'a/kai.woff2'), broken: 7 })
  await askForFonts()
  await loadFont(offeredFonts()[0]!)
  await askForFonts()
  expect(here()).toEqual([['song', true], ['kai', false]])
  // keep() compares code and address: a/song.woff2 is not b/song.woff2, so the mark is lost.
  offer(font('song', 'b/song.woff2'))
  await askForFonts()
  expect(here()).toEqual([['song', false]])
})

test('what is no font is refused, and can be tried again', async () => {
  offer(font('hei', 'a/login.html'))
  await askForFonts()
  await expect(loadFont(offeredFonts()[0]!)).rejects.toThrow()
  expect([here(), shown]).toEqual([[['hei', false]], []])
  offer(font('hei', 'a/hei.woff2'))
  await askForFonts()
  await loadFont(offeredFonts()[0]!)
  expect(here()).toEqual([['hei', true]])
})

test('a font that nobody offers is asked for once, whoever shows it', async () => {
  const asked = offer({})
  showFont('lost')
  await vi.waitFor(() => expect(asked).toHaveResolved())
  showFont('lost')
  expect(asked).toHaveBeenCalledOnce()
})

test('a text whose font can not be had does not fetch it without end', async () => {
  offer(font('gone', 'a/login.html'))
  await askForFonts()
  const fetched = vi.spyOn(globalThis, 'fetch')
  // The effect follows the list of fonts, so each newly kept list can start another download.
  const stop = watchEffect(() => showFont('gone'), { flush: 'sync' })
  for (let turn = 0; turn < 200; turn++) await new Promise(setImmediate)
  stop()
  // One failed fetch leads to a new list, which allows a second; then lookedFor ends the round.
  expect(fetched.mock.calls.length).toBeLessThan(4)
})
