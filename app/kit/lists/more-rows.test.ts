/*
 * Checks that a failed first read is not final: the load begun by the constructor uses up the one
 * rejection, and a second `load` follows the query anew and shows the row once.
 */
import { expect, test, vi } from 'vitest'
import { liveQuery } from '#app/store/live-query.ts'
import { FollowedRows } from './more-rows.ts'

test('rows that could not be read are read when the user tries again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const read = vi.fn(async () => ['牛奶']).mockRejectedValueOnce(new Error('The file is busy'))
  const show = vi.fn()
  const found = new FollowedRows(() => liveQuery([], read, show))
  await vi.waitFor(() => expect(found.state).toBe('failed'))
  await found.load()
  expect(found).toMatchObject({ state: 'ended', hasFailed: false })
  expect(show).toHaveBeenCalledExactlyOnceWith(['牛奶'])
})
