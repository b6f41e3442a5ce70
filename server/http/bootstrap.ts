import type { IncomingMessage } from 'node:http'
import type { Bytes } from '#protocol/bytes.ts'
import { fromBase64url, fromUtf8 } from '#protocol/bytes.ts'
import { decode, decodeOpen, encode } from '#protocol/cipher.ts'
import { readBoostrapRequest, writeBoostrapResponse } from '#protocol/messages.ts'
import type { Core } from '../core.ts'
import type { Keys } from '../keys.ts'
import { refuseUnless } from '../refusal.ts'
import type { Device, Texts } from '../server.ts'
import type { Site } from '../site.ts'
import { readForm } from './body.ts'
import type { Answer } from './envelope.ts'
import { success } from './envelope.ts'

/** Exchanges keys on the first contact, and tells a phone at each start who is logged in. */
export async function answerBootstrap({ core, keys }: Site, req: IncomingMessage): Promise<Answer> {
  const { fields } = await readForm(req)
  const isFirst = fields.disable_rsa === 'true'
  const device = await (isFirst ? introduce(core, fields) : recognise(core, keys, fields))
  const sealed = await encode(
    writeBoostrapResponse(userInfo(core, device, fields)),
    device.publicKey,
    keys.privateKey,
  )
  return {
    envelope: success({
      ...sealed,
      ...(isFirst && { server_public_key: Buffer.from(keys.publicKey).toString('base64') }),
      device_id: device.id,
      device_jpush: device.pushId,
    }),
  }
}

/** The request isn't encrypted yet; its signature proves that the sender owns the key it brings. */
async function introduce(core: Core, { device_id = '', user_public_key = '', sign = '', data = '' }: Texts) {
  const publicKey = fromUtf8(fromBase64url(user_public_key))
  const { commandParam } = check(device_id, await decodeOpen({ sign, data }, publicKey))
  return core.register(device_id, publicKey, commandParam.deviceInfo)
}

async function recognise(core: Core, keys: Keys, { device_id = '', sign = '', data = '' }: Texts) {
  const device = core.findDevice(device_id)
  refuseUnless(device, '未知设备')
  check(device_id, await decode({ sign, data }, device.publicKey, keys.privateKey))
  return device
}

function check(deviceId: string, bytes: Bytes) {
  const request = readBoostrapRequest(bytes)
  refuseUnless(deviceId && request.deviceId === deviceId, '设备不匹配')
  return request
}

/** Whatever isn't JSON logs the phone out: nothing else in the protocol does. */
function userInfo(core: Core, device: Device, { session_id: sessionId }: Texts): Texts {
  if (!sessionId) return {}
  const user = core.findUser({ device, sessionId })
  return { app_user_info: user ? JSON.stringify(user) : 'expired' }
}
