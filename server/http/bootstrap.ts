import { type Bytes, fromBase64url, fromUtf8 } from '#protocol/bytes.ts'
import { decodeOpen, encode } from '#protocol/cipher.ts'
import { readPublicKey } from '#protocol/keys.ts'
import { readBoostrapRequest, writeBoostrapResponse } from '#protocol/messages.ts'
import { blockLength } from '#protocol/padding.ts'
import type { Core } from '../core.ts'
import { introductionTexts, texts } from '../limits.ts'
import { reading, refuseUnless } from '../refusal.ts'
import type { Device, Texts } from '../server.ts'
import type { Site } from '../site.ts'
import { type Answer, repeated, success } from './envelope.ts'
import { open } from './signed-call.ts'
import { announceUpdate } from './update.ts'
import type { Visit } from './visit.ts'

/** Exchanges keys on the first contact, and tells a phone at each start who is logged in. */
export async function answerBootstrap(site: Site, visit: Visit): Promise<Answer> {
  const { core, keys } = site
  const { fields } = await visit.readForm(() => 0)
  const isFirst = fields.disable_rsa === 'true'
  const device = await (isFirst ? introduce(core, fields, visit.address) : recognise(site, fields))
  if (!device) return repeated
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
      ...announceUpdate(core.server, visit.origin),
    }),
  }
}

/**
 * The request isn't encrypted yet; its signature proves that the sender owns the key it brings. A phone that introduces
 * itself again sends the very same message.
 */
async function introduce(core: Core, fields: Texts, address: string) {
  const { device_id = '', user_public_key = '', sign = '', data = '' } = fields
  const publicKey = reading(() => fromUtf8(fromBase64url(user_public_key)))
  const isShort = Math.max(device_id.length, publicKey.length) <= introductionTexts
  refuseUnless(isShort && reading(() => canSealFor(publicKey)), '无法识别的请求')
  const { deviceInfo = '{}' } = check(device_id, await decodeOpen({ sign, data }, publicKey, texts.short)).commandParam
  refuseUnless(deviceInfo.length <= introductionTexts, '无法识别的请求')
  return core.register(device_id, publicKey, deviceInfo, address)
}

/** Every phone's key has it. With a very long one each message to the phone would take a hundred times as long. */
const usualExponent = 'AQAB'

function canSealFor(publicKey: string) {
  const { n, e } = readPublicKey(publicKey)
  return e === usualExponent && fromBase64url(`${n}==`).length === blockLength
}

/** A phone that greets without a session has logged out. Nothing is answered to a greeting that came before. */
async function recognise(site: Site, fields: Texts) {
  const { core } = site
  const opened = await open(site, fields)
  refuseUnless(opened, '未知设备')
  const { device, bytes } = opened
  check(device.uuid, bytes)
  if (!core.isNew(device, fromBase64url(fields.sign!))) return undefined
  if (!fields.session_id) core.endSession(device)
  return device
}

function check(deviceId: string, bytes: Bytes) {
  const request = reading(() => readBoostrapRequest(bytes))
  refuseUnless(deviceId && request.deviceId === deviceId, '设备不匹配')
  return request
}

/**
 * Whatever isn't JSON logs the phone out: nothing else in the protocol does. The numbers behind it are those of users
 * who have closed their accounts, so that nothing of them stays here.
 */
function userInfo(core: Core, device: Device, { session_id: sessionId }: Texts): Texts {
  if (!sessionId) return {}
  const user = core.findUser({ device, sessionId })
  return { app_user_info: user ? JSON.stringify(user) : ['expired', ...core.closedUsersOf(device)].join(' ') }
}
