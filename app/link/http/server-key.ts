/*
 * Holds a call back until the server's key is there, greeting the server up to six times with
 * growing pauses, and fails with a `NetworkError` if none brings it.
 */
import { clock } from '#app/base/clock.ts'
import { notices } from '../notices.ts'
import { UserSession } from '../session/user-session.ts'
import { serverContact } from './server-contact.ts'
import { NetworkError } from './transport.ts'

const waits = [3, 6, 9, 12, 15, 18]

let waiting: Promise<void> | undefined

/** A call needs the server's key. All calls of one moment wait together. */
export async function waitForServerKey() {
  if (UserSession.instance.serverPublicKey) return
  // Cleared when the round ends, whether it succeeded or failed, so a later call can begin a new
  // one.
  await (waiting ??= greetServer().finally(() => (waiting = undefined)))
}

/** Tells the user how it goes. */
async function greetServer() {
  for (const seconds of waits) {
    await serverContact.request()
    if (UserSession.instance.serverPublicKey) return
    notices().snackbar('提示', `网络链接失败, ${seconds}秒后重新链接...`)
    await clock.sleep(seconds * 1000)
  }
  // Not awaited: the waiting calls fail now instead of hanging until the user answers.
  void offerRestart()
  throw new NetworkError('网络尚未链接，请稍候..')
}

async function offerRestart() {
  const question = '尝试连接5次，仍然无法成功，请查看您的网络链接状态或重新启动.'
  const isRestart = await notices().confirm('提示', question, { confirm: '重启App', cancel: '再次尝试' })
  if (isRestart) notices().closeApp()
}
