import { execFile, spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { Output } from './output.ts'
import { closeLater } from './scope.ts'

/** Starts the app and its server, as `npm start` does, on a free port and with an empty data folder. */
export async function startSystem(settings: Record<string, string> = {}) {
  const system = closeLater(new System(await mkdtemp(join(tmpdir(), 'system-')), settings))
  await system.start()
  return system
}

/** The folder of the built app. The first test that asks has it built, for the whole run. */
export async function builtApp() {
  if (process.env.APP_DIR) return process.env.APP_DIR
  const reply = await fetch(`http://localhost:${process.env.SOURCES_PORT}/built-app`)
  if (!reply.ok) throw new Error('The app could not be built.')
  return reply.text()
}

export class System {
  port = 0
  readonly output = new Output()
  readonly dataDir: string
  private readonly settings: Record<string, string>
  private server!: ChildProcess

  constructor(dataDir: string, settings: Record<string, string>) {
    this.dataDir = dataDir
    this.settings = settings
  }

  /** Starts it again on the same port and data after `stop`. */
  async start() {
    const own = { PORT: String(this.port), LISTEN_HOST: 'localhost', DATA_DIR: this.dataDir }
    const env = { ...process.env, APP_DIR: await builtApp(), ...this.settings, ...own }
    this.server = spawn(process.execPath, ['server/main.ts'], { env, stdio: ['ignore', 'pipe', 'pipe'] })
    this.output.follow(this.server)
    this.port = Number((await this.output.next(/^ready http:.*:(\d+)$/))[1])
  }

  async stop(signal: NodeJS.Signals = 'SIGTERM') {
    if (this.server.exitCode !== null || this.server.signalCode) return
    const ended = once(this.server, 'close')
    this.server.kill(signal)
    await ended
  }

  async restart(signal?: NodeJS.Signals) {
    await this.stop(signal)
    await this.start()
  }

  /** Its links stay open, but it answers nobody until it goes on. */
  freeze() {
    this.server.kill('SIGSTOP')
    return () => void this.server.kill('SIGCONT')
  }

  /** The next log-in code that the server sent to this number. */
  async smsCode(mobile: string) {
    return (await this.output.next(new RegExp(`^sms ${mobile} (\\d+)$`)))[1]!
  }

  /** Sends this user's open app a message, as soon as there is one that hears it. */
  async push(mobile: string, message: string) {
    const env = { ...process.env, DATA_DIR: this.dataDir }
    for (let sent = ''; !/to [1-9]/.test(sent); )
      sent = (await promisify(execFile)(process.execPath, ['scripts/push.ts', mobile, message], { env })).stdout
  }

  async explain(test: string) {
    console.log(`Server at the end of "${test}":\n${this.output.lines.slice(-30).join('\n')}`)
  }

  async close() {
    await this.stop('SIGKILL')
    await rm(this.dataDir, { recursive: true, force: true })
  }
}
