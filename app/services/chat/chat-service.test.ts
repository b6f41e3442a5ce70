/*
 * Follows a persona from a failed request through the stored row to a later update from the
 * server, with the request itself replaced.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DbBotProfile } from '#app/data/chat/db-bot-profile.ts'
import type { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { receiveUpdateTableResponse } from '#app/link/sync/table-updates.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { getBotProfile } from './chat-service.ts'

beforeEach(() => openLocalStore())

test('a persona is asked for once, and what the server says of it later takes its place', async () => {
  const persona = DbBotProfile.fromJson({ id: 7, name: '叶叶' })
  const answer = { shouldBind: async () => persona } as unknown as GlobalDecoder
  // The first call fails and later ones succeed. A failure stores nothing, so the next request
  // asks the server again.
  const ask = vi.spyOn(UserProvider.instance, 'getBotProfile').mockRejectedValueOnce(new Error()).mockResolvedValue(answer)
  expect(await getBotProfile(7), 'without a network').toBeUndefined()
  for (const _ of ['from the server', 'from here']) expect(await getBotProfile(7)).toMatchObject({ name: '叶叶' })
  // One failed call and one that succeeded: the third request found the saved row.
  expect(ask).toHaveBeenCalledTimes(2)
  // The update carries the same id, so the row found by that id must show the new name.
  await receiveUpdateTableResponse({ DbBotProfile: [{ id: 7, name: '小叶' }] })
  expect(await getBotProfile(7)).toMatchObject({ name: '小叶', openingLine: 'Hi~\u{a0}o(*￣▽￣*)ブ' })
})
