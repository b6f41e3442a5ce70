import type { IncomingMessage } from 'node:http'
import type { Sealed } from '#protocol/cipher.ts'
import { CipherError, decode, encode } from '#protocol/cipher.ts'
import { readRequest, writeResponse } from '#protocol/messages.ts'
import type { Keys } from '../keys.ts'
import { refuseUnless } from '../refusal.ts'
import type { Device, Texts } from '../server.ts'
import type { Site } from '../site.ts'
import { originOf, readForm } from './body.ts'
import type { Answer } from './envelope.ts'
import { success } from './envelope.ts'

/** Reads the sealed request, has it answered and seals the answer for the same device. */
export async function answerSignedCall(site: Site, path: string, req: IncomingMessage): Promise<Answer> {
  const { core, keys } = site
  const { fields, file } = await readForm(req)
  const device = core.findDevice(fields.device_id ?? '')
  if (!device) return unreadable(site, keys.publicKey)
  const params = await open(fields, device, keys)
  if (!params) return unreadable(site, device.publicKey)
  const asker = { device, sessionId: fields.session_id, file, origin: originOf(req) }
  const { payload, events } = await core.call(path, params, asker)
  return { envelope: success({ ...(await seal(site, device.publicKey, JSON.stringify(payload))) }), events }
}

async function open({ sign = '', data = '' }: Texts, device: Device, keys: Keys): Promise<Texts | undefined> {
  try {
    const { deviceId, body } = readRequest(await decode({ sign, data }, device.publicKey, keys.privateKey))
    refuseUnless(deviceId === device.uuid, '设备不匹配')
    return body
  } catch (error) {
    if (error instanceof CipherError) return undefined
    throw error
  }
}

/** The phone holds an old server key: only an answer that it can't verify makes it fetch the new one. */
const unreadable = async (site: Site, publicKey: string): Promise<Answer> => ({
  envelope: success({ ...(await seal(site, publicKey, '')) }),
})

const seal = ({ core, keys }: Site, publicKey: string, body: string): Promise<Sealed> =>
  encode(writeResponse(body, core.server.world.now()), publicKey, keys.privateKey)
