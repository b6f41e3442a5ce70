/*
 * Checks that queued requests leave in order, and each only once, when the link breaks after the
 * first. The fake transport records the frames of each link apart and closes the first link as
 * soon as a frame has gone out over it.
 */
import { expect, test, vi } from 'vitest'
import { generateKeys } from '#protocol/cipher.ts'
import type { SocketNews } from './socket-messages.ts'
import { setSocketTransport } from './socket-transport.ts'
import { WebsocketService } from './web-socket-service.ts'

test('a cut link takes only what has left; the rest follows in order over the next one', async () => {
  const links: string[][] = []
  const news: SocketNews[] = []
  setSocketTransport((_address, _handshake, { onOpen, onClose }) => {
    const frames: string[] = []
    links.push(frames)
    queueMicrotask(onOpen)
    const send = (frame: unknown) => {
      frames.push(JSON.parse(frame as string).request)
      if (links.length === 1) queueMicrotask(onClose)
    }
    return { send, close() {} }
  })
  const keys = await generateKeys()
  const credentials = { sessionId: 's', deviceId: 'd', appVersion: '1', serverPublicKey: keys.publicKey, ...keys }
  const service = new WebsocketService(credentials, 'ws://server', (it) => news.push(it))

  for (const [token, request] of ['First', 'Second', 'Third'].entries()) service.send({ token, request, body: '{}' })
  await vi.waitFor(() => expect(links).toEqual([['First'], ['Second', 'Third']]))
  // `First` had left without an answer when its link closed, so it fails. The other two were still
  // in the queue and simply wait for the next link.
  expect(news.filter((it) => 'error' in it)).toEqual([
    { error: 'Network connection failed', token: 0, request: 'First' },
  ])
  service.close()
})
