import { fromBase64url } from '#protocol/bytes.ts'
import { CipherError, decode, encode, type Sealed } from '#protocol/cipher.ts'
import { writeResponse } from '#protocol/messages.ts'
import { paths } from '#protocol/names.ts'
import { userOfSession } from '../accounts/sessions.ts'
import type { Core } from '../core.ts'
import { openedAtOnce, texts } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Texts } from '../server.ts'
import type { Site } from '../site.ts'
import { atOnce, oneOfEach } from './at-once.ts'
import { type Answer, repeated, success } from './envelope.ts'
import type { Form } from './form.ts'
import { readLong } from './read-long.ts'
import type { Visit } from './visit.ts'

const uploads = oneOfEach()
const answers = oneOfEach()
const opening = atOnce(openedAtOnce)

/** These may take long: no other answer waits for them. */
const patient: string[] = [paths.wait, paths.qrLogin, paths.chatCreateSession, paths.calendarJoin, paths.sync]

/** Reads the sealed request, has it answered and seals the answer for the same device. */
export async function answerSignedCall(site: Site, path: string, visit: Visit): Promise<Answer> {
  const form = await visit.readForm((fields) => userOf(site.core, fields))
  const userId = userOf(site.core, form.fields)
  const hasRows = path === paths.sync && userId > 0
  if (!hasRows) return answerForm(site, path, visit, { ...form, userId, opened: await open(site, form.fields) })
  return uploads(userId, async () => {
    const opened = await opening(() => open(site, form.fields, texts.rows))
    return answerForm(site, path, visit, { ...form, userId, opened })
  })
}

interface OpenedForm extends Form {
  userId: number
  opened: Awaited<ReturnType<typeof open>>
}

async function answerForm(site: Site, path: string, visit: Visit, { fields, file, userId, opened }: OpenedForm): Promise<Answer> {
  const { core, keys } = site
  // The phone holds an old server key: only an answer that it can't read makes it fetch the new one.
  if (!opened) return { envelope: success({ ...(await seal(site, keys.publicKey, '')) }) }
  const { device, bytes } = opened
  const request = await readLong(userId, 'readCall', bytes)
  refuseUnless(request, '无法识别的请求')
  refuseUnless(request.deviceId === device.uuid, '设备不匹配')
  if (!core.isNew(device, fromBase64url(fields.sign!))) return repeated
  const asker = { device, sessionId: fields.session_id, file, origin: visit.origin, address: visit.address }
  const call = () => core.call(path, request.body, asker)
  const reply = patient.includes(path) ? await call() : undefined
  // Answers may have some megabytes: all that somebody asks for at once would fill the memory.
  return answers(userId || visit.address, async () => {
    const { payload, events } = reply ?? (await call())
    if (path === paths.sync) await core.server.turns.take(userId)
    const answer = JSON.stringify(payload)
    if (answer.length > texts.short) await core.server.turns.take(userId || visit.address)
    return { envelope: success({ ...(await seal(site, device.publicKey, answer)) }), events }
  })
}

/** 0 for a stranger. */
const userOf = (core: Core, { device_id = '', session_id: sessionId }: Texts) =>
  core.findDevices(device_id).map((device) => userOfSession(core.server, device, sessionId)).find(Boolean) ?? 0

/** Of all devices with the uuid the message is from the one whose key fits. */
export async function open({ core, keys }: Site, { device_id = '', sign = '', data = '' }: Texts, most = texts.short) {
  for (const device of core.findDevices(device_id)) {
    try {
      return { device, bytes: await decode({ sign, data }, device.publicKey, keys.privateKey, most) }
    } catch (error) {
      if (!(error instanceof CipherError)) throw error
    }
  }
  return undefined
}

const seal = ({ core, keys }: Site, publicKey: string, body: string): Promise<Sealed> =>
  encode(writeResponse(body, core.server.world.now()), publicKey, keys.privateKey)
