/*
 * Opens the contact with the server. With a known server key the greeting goes out sealed; without
 * one it carries this phone's public key and asks for the server's. The open part of the reply is
 * stored first, then the sealed part is read for news of the user, and at last the session is
 * marked as ready and an event tells the others. Failures come back as a waiting time, so the
 * caller only has to schedule the next try.
 */
import { getEnvironment } from '#app/base/environment.ts'
import { eventBus } from '#app/base/events.ts'
import { isJsonMap, toInteger, toMap, writeJson, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { EventBoostrupComplated } from '#app/data/app-events/event-boostrup-complated.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { preferences } from '#app/platform/preferences.ts'
import { fromUtf8, toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { encode, encodeOpen } from '#protocol/cipher.ts'
import { fields, paths } from '#protocol/names.ts'
import { notices } from '../notices.ts'
import { storedNames } from '../session/stored-names.ts'
import { UserSession } from '../session/user-session.ts'
import { keepUpgradeNotice } from '../session/app-upgrade.ts'
import { formOf } from './form.ts'
import { GlobalDecoder } from './global-decoder.ts'
import { requestHeaders } from './request-headers.ts'
import { fireServerEvents } from './server-events.ts'
import { sendHttp } from './transport.ts'

/**
 * Milliseconds until the next try. The short wait is for a status outside 200 to 299, the long one
 * for an error envelope and for whatever is thrown on the way, a failed send included.
 */
const afterBrokenLine = 3000
const afterRefusal = 30_000

/**
 * Greets the server: exchanges keys where one is missing, and learns this phone's number and who is logged in.
 * Answers after how many milliseconds to try again, or nothing when all went well.
 */
export async function boostrap(timeout = 5000): Promise<number | undefined> {
  try {
    return await greet(timeout)
  } catch (error) {
    debugLog('The server could not be greeted', { error, tag: 'boostrap' })
    return afterRefusal
  }
}

async function greet(timeout: number) {
  // The session id and key are held from here on, so that later steps can tell what this greeting
  // was sent with.
  const session = await UserSession.instance.withKeys()
  const { sessionId, serverPublicKey } = session
  const reply = await sendHttp({
    url: getEnvironment().url + paths.boostrap,
    headers: requestHeaders('boostrap'),
    body: formOf(await (serverPublicKey ? greeting(serverPublicKey) : introduction())),
    timeout,
  })
  if (reply.status < 200 || reply.status > 299) return afterBrokenLine
  fireServerEvents(reply)
  const envelope = GlobalDecoder.fromText(reply.text, { sessionId, isDisplayError: false })
  if (envelope.isError) {
    // Without a stored key the next greeting is an introduction again, which fetches a new one.
    // The key used here is handed over to say which one was refused.
    if (serverPublicKey) await session.clearServerPublicKey(serverPublicKey)
    return afterRefusal
  }
  // Has to come before open(): after an introduction the server's key arrives in this part, and
  // open() reads it from the session to check the seal.
  await takeNews(envelope.data as JsonMap, { isIntroduction: !serverPublicKey })
  const { readBoostrapResponse } = await import('#protocol/messages.ts')
  const { commandParam } = readBoostrapResponse(await envelope.open())
  // The session may have been renewed or replaced while the reply travelled or was opened. What it
  // says of the user then belongs to another session and is passed over.
  if (sessionId && sessionId === session.sessionId) await takeUser(commandParam.app_user_info)
  session.set({ boostrupComplated: true })
  eventBus.fire(new EventBoostrupComplated())
  return undefined
}

async function greeting(serverPublicKey: string) {
  const { uuid, appVersion, privateKey = '' } = UserSession.instance
  const { writeBoostrapRequest } = await import('#protocol/messages.ts')
  return { ...(await encode(writeBoostrapRequest(uuid, appVersion), serverPublicKey, privateKey)) }
}

/** The server's key isn't known yet, so this is signed but not encrypted. */
async function introduction() {
  const { uuid, appVersion, publicKey = '', privateKey = '' } = UserSession.instance
  const { Command, writeBoostrapRequest } = await import('#protocol/messages.ts')
  const commands = { deviceInfo: writeJson(deviceInfo()) }
  const request = writeBoostrapRequest(uuid, appVersion, [Command.SERVER_PUBLIC_KEY], commands)
  return {
    ...(await encodeOpen(request, privateKey)),
    [fields.userPublicKey]: toBase64url(toUtf8(publicKey)),
    [fields.disableRsa]: 'true',
  }
}

function deviceInfo() {
  const { userAgent, language } = navigator
  // "(Linux; Android 13; Pixel 7)" gives "Pixel 7". An iPhone's text has no such part, so phone
  // stays "K" and the system name "iPhone" becomes the model.
  const [, phone = 'K'] = /Android[^;)]*; ([^;)]+)/.exec(userAgent) ?? []
  const [system = 'Android'] = /Android|Windows|Macintosh|iPhone|iPad|Linux/.exec(userAgent) ?? []
  // Browsers that keep the model to themselves say "K".
  const model = phone === 'K' ? system : phone
  return { model, userAgent, language }
}

/** What stands beside the sealed part. */
async function takeNews(data: JsonMap, { isIntroduction }: { isIntroduction: boolean }) {
  const session = UserSession.instance
  const { server_public_key: key, device_id: deviceId, device_jpush: serverPushId } = data
  // A key is accepted only in answer to an introduction; in a reply to a sealed greeting it is
  // ignored.
  if (isIntroduction && typeof key === 'string')
    await session.setServerPublicKey(fromUtf8(Uint8Array.fromBase64(key)))
  await session.setDeviceId(toInteger(deviceId) ?? 0)
  // A reply without a push id clears the one held before.
  session.set({ serverPushId: typeof serverPushId === 'string' ? serverPushId : undefined })
  if ('new_version_tips' in data) await keepUpgradeNotice(data)
}

/** Anything but a user says that the session has ended, and who has closed his account. */
async function takeUser(info: string | undefined) {
  // No text at all leaves the session as it is.
  if (!info) return
  const session = UserSession.instance
  const user = toMap(info)
  if (isJsonMap(user)) return session.updateUserInfo(DbUser.fromJson(user))
  // Compared word by word: for user 42 the word "42" counts, "421" doesn't.
  const isClosed = info.split(' ').includes(`${session.userId}`)
  // Stored before logout(), while the session still names this user.
  if (isClosed) await preferences.set(storedNames.closedAccount, session.userId)
  await session.logout()
  notices().snackbar('提示', isClosed ? '账户已注销，这部手机上的数据也已清除' : '登录已过期，请重新登录。写下的内容都还在')
}
