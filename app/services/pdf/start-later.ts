import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { isLogin } from '#app/base/login.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { keepAppFiles } from '#app/platform/app-files.ts'
import { files } from '#app/platform/files.ts'
import { appFont, fetchFont } from './font-source.ts'

/** So that users can export their records without a network, too. */
export async function start() {
  eventBus.on(EventLogin, keepFont)
  if (isLogin()) await keepFont()
}

/** It is large, and all else is needed sooner. */
async function keepFont() {
  await keepAppFiles()
  if (files.has(appFont.path)) return
  await fetchFont(appFont).catch((error) => debugLog('The font for documents has not come yet', { error, tag: 'pdf' }))
}
