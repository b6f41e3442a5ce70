import { expect, test } from 'vitest'
import { make } from '#app/kit/controller.ts'
import { cacheGet, cacheNow } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { VoiceButtonController } from './voice-button-controller.ts'

test('the way of input is remembered, but not by a bar that is for typing alone', async () => {
  await openLocalStore()
  await cacheGet('lastInputMode')
  const home = make(VoiceButtonController)
  expect(home.inputMode).toBe('record')

  const chat = make(VoiceButtonController, {}, { isEnableVoice: false })
  expect(chat.inputMode).toBe('keyboard')
  chat.inputMode = 'record'
  expect(cacheNow('lastInputMode')).toBeUndefined()

  home.inputMode = 'keyboard'
  expect(make(VoiceButtonController).inputMode).toBe('keyboard')
})
