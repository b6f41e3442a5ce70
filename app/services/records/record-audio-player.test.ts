import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { files, folders } from '#app/platform/files.ts'
import { RecordAudioPlayer } from './record-audio-player.ts'

const sounds: Sound[] = []

class Sound extends EventTarget {
  src = ''
  currentTime = 0
  duration = 8
  ended = false
  load() {}
  removeAttribute() {}

  constructor() {
    super()
    sounds.push(this)
  }

  async play() {
    // A rejected play() takes the path of a file that can't be loaded.
    if (this.src.includes('missing')) throw new Error('404')
    this.dispatchEvent(new Event('playing'))
  }

  pause() {
    this.dispatchEvent(new Event('pause'))
  }
}

beforeEach(() => {
  setLoginUserId(7)
  vi.stubGlobal('Audio', Sound)
  vi.stubGlobal('document', { baseURI: 'http://here' })
})

test('a recording made here plays from this phone, shows how far it is, and starts again at its end', async () => {
  await files.write(`${folders.photo}/7-5.m4a`, new Uint8Array(3))
  const player = new RecordAudioPlayer('http://there/upload/7-5.m4a?d=1&duration=9500')
  expect(player.label).toBe('9.5″')
  await player.toggle()
  const sound = sounds.at(-1)!
  expect(sound.src).toMatch(/^blob:/)
  sound.currentTime = 2
  sound.dispatchEvent(new Event('timeupdate'))
  // Progress uses the element's length of 8 seconds: 2 / 8 = 0.25.
  expect(player).toMatchObject({ state: 'playing', progress: 0.25 })
  await player.toggle()
  expect(player.state).toBe('paused')
  // `ended` has to be set before the pause event, which otherwise means a plain pause.
  sound.ended = true
  sound.pause()
  expect(player).toMatchObject({ state: 'completed', progress: 0 })
  await player.seek(0.5)
  // Seeking prefers the length in the reference: 0.5 × 9.5 = 4.75.
  expect(sound.currentTime).toBe(4.75)
  player.dispose()
})

test('another one plays from the server, and what fails leaves the button as it was', async () => {
  const player = new RecordAudioPlayer('http://there/missing.m4a')
  await player.toggle()
  expect([sounds.at(-1)!.src, player.state, player.label]).toEqual(['http://there/missing.m4a', 'paused', ''])
  player.dispose()
})
