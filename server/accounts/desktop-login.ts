import { refuseUnless } from '../refusal.ts'
import type { Call, Device, Server } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { logIn } from './login.ts'
import { userWithId } from './users.ts'

type Status = 'shown' | 'scanned' | 'cancelled' | 'confirmed'

/** A code on the screen of another device, from its first request to the log-in. */
export interface ShownCode {
  device: Device
  expires: number
  status: Status
  userId: number
  knowsScanner: boolean
  /** Counts its requests: only the last one still has a listener. */
  turn: number
  wake(): void
}

const lifetime = 5 * 60_000
/** A little longer than the other device waits: it asks again after its own time-out, not after an answer. */
const longestWait = 65_000

/** The other device must learn who scanned before it learns that the log-in is confirmed. */
export async function showLoginCode({ server, device, params }: Call) {
  const shown = shownCode(server, device, params.qr_code ?? '')
  await changeOf(server, shown)
  if (!shown.knowsScanner && shown.status !== 'cancelled') {
    shown.knowsScanner = true
    return { qr_login: { status: 1 }, app_user_info: userWithId(server, shown.userId) }
  }
  server.loginCodes.delete(params.qr_code!)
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

async function changeOf({ world }: Server, shown: ShownCode) {
  const turn = ++shown.turn
  shown.wake()
  if (!hasNews(shown)) await new Promise<void>((done) => wakeWith(shown, done, world.after(longestWait, done)))
  refuseUnless(turn === shown.turn && hasNews(shown), '二维码已过期')
}

function wakeWith(shown: ShownCode, done: () => void, cancelTimer: () => void) {
  shown.wake = () => {
    cancelTimer()
    done()
  }
}

/** Only the scan is answered with the device: the phone asks for a confirmation whenever it gets one. */
export function scanLoginCode({ server, userId, params }: Call) {
  const shown = server.loginCodes.get(params.qr_code ?? '')
  refuseUnless(shown && (!shown.userId || shown.userId === userId), '二维码已过期')
  shown.userId = userId
  shown.status = statusAfter(params.confirm ?? '')
  if (hasNews(shown)) shown.wake()
  return shown.status === 'scanned' ? { device: describe(shown.device) } : {}
}

function statusAfter(confirm: string): Status {
  if (confirm === 'ok') return 'confirmed'
  return confirm === 'cancel' ? 'cancelled' : 'scanned'
}

function describe({ info }: Device) {
  const { name, model, systemModel } = JSON.parse(info)
  return { name: String(name ?? model ?? '新设备'), system_model: String(systemModel ?? model ?? '') }
}
