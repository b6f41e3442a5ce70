import { reading, refuseUnless } from '../refusal.ts'
import type { Call, Device, Server } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { logIn } from './login.ts'
import { publicRecord, userWithId } from './users.ts'

type Status = 'shown' | 'scanned' | 'cancelled' | 'confirmed'

/** A code on the screen of another device, from its first request to the log-in. */
export interface ShownCode {
  device: Device
  expires: number
  status: Status
  /** The user who scanned it, and his phone. */
  userId: number
  scannedBy: number
  knowsScanner: boolean
  /** Counts its requests: only the last one still has a listener. */
  turn: number
  wake(): void
}

const lifetime = 5 * 60_000
/** A little longer than the other device waits: it asks again after its own time-out, not after an answer. */
const longestWait = 65_000

/**
 * The other device must learn who scanned before it learns that the log-in is confirmed; until then no more than
 * anyone may know.
 */
export async function showLoginCode({ server, device, params }: Call) {
  const code = params.qr_code ?? ''
  const shown = shownCode(server, device, code)
  await changeOf(server, code, shown)
  if (!shown.knowsScanner && shown.status !== 'cancelled') {
    shown.knowsScanner = true
    return { qr_login: { status: 1 }, app_user_info: publicRecord(userWithId(server, shown.userId)!) }
  }
  server.loginCodes.delete(code)
  if (shown.status === 'cancelled') return { qr_login: { status: 2 } }
  const { session_id, ...rest } = commit(server, 0, () => logIn({ server, device }, shown.userId))
  return { qr_login: { status: 3, ...rest }, session_id }
}

function shownCode({ loginCodes, world }: Server, device: Device, code: string) {
  refuseUnless(/^qr_login-\d{1,40}$/.test(code), '二维码无效')
  forgetExpired(loginCodes, world.now())
  const expires = world.now() + lifetime
  const fresh: ShownCode = {
    device,
    expires,
    status: 'shown',
    userId: 0,
    scannedBy: 0,
    knowsScanner: false,
    turn: 0,
    wake() {},
  }
  const shown = loginCodes.get(code) ?? fresh
  refuseUnless(shown.device.id === device.id, '二维码无效')
  for (const [other, it] of loginCodes) if (it.device.id === device.id) loginCodes.delete(other)
  loginCodes.set(code, shown)
  return shown
}

function forgetExpired(codes: Map<string, ShownCode>, now: number) {
  for (const [code, { expires }] of codes) if (expires < now) codes.delete(code)
}

const hasNews = ({ status, knowsScanner }: ShownCode) =>
  status !== 'shown' && !(status === 'scanned' && knowsScanner)

async function changeOf({ world, loginCodes }: Server, code: string, shown: ShownCode) {
  const turn = ++shown.turn
  shown.wake()
  if (!hasNews(shown)) await new Promise<void>((done) => wakeWith(shown, done, world.after(longestWait, done)))
  // Nobody has asked again: the other device has gone.
  if (turn === shown.turn && !hasNews(shown)) loginCodes.delete(code)
  refuseUnless(turn === shown.turn && hasNews(shown), '二维码已过期')
}

function wakeWith(shown: ShownCode, done: () => void, cancelTimer: () => void) {
  shown.wake = () => {
    cancelTimer()
    done()
  }
}

/**
 * Whoever has scanned the code confirms or cancels, once; asking the same again changes nothing. Only the scan is
 * answered with the device: the phone asks for a confirmation whenever it gets one.
 */
export function scanLoginCode({ server, device, userId, params }: Call) {
  const { qr_code = '', confirm = '' } = params
  const shown = server.loginCodes.get(qr_code)
  const status = statusAfter.get(confirm)
  refuseUnless(status, '无法识别的请求')
  const isLive = shown && shown.expires > server.world.now()
  const isOwn = shown?.userId === userId && shown.scannedBy === device.id
  const before: Status[] = isOwn ? ['scanned', status] : status === 'scanned' ? ['shown'] : []
  refuseUnless(isLive && before.includes(shown.status), '二维码已过期，请重新生成后再扫')
  Object.assign(shown, { userId, scannedBy: device.id, status })
  if (hasNews(shown)) shown.wake()
  return status === 'scanned' ? { device: describe(shown.device) } : {}
}

const statusAfter = new Map<string, Status>([['', 'scanned'], ['ok', 'confirmed'], ['cancel', 'cancelled']])

function describe({ info }: Device) {
  const { name, model, systemModel } = reading(() => Object(JSON.parse(info)))
  return { name: String(name ?? model ?? '新设备'), system_model: String(systemModel ?? model ?? '') }
}
