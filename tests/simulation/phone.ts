import { DatabaseSync } from 'node:sqlite'
import { localPorts } from '#app/store/local-ports.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { memoryFiles } from '#app/platform/storage/file-store.ts'
import type { SyncWorker } from '#app/link/sync/sync-worker.ts'
import type { Version } from './code/contents.ts'
import type { Page } from './code/page.ts'
import type { Surroundings } from './code/thread.ts'
import type { SyncTable } from '#protocol/synced-tables.ts'
import type { Family, Member } from './family.ts'
import type { Network } from './network.ts'
import type { StartThread } from './realm.ts'
import type { World } from './world.ts'

/** A version that a user has written, once it is on the disk of that phone. */
export interface Saved extends Version {
  phone: Phone
  table: SyncTable
  madeFrom?: Version
}

interface Options {
  name: string
  /** Who has the phone; others borrow it. */
  owner: Member
  family: Family
  startThread: StartThread
  hearSaved(saved: Saved): void
}

/** From one start of a thread to its end. */
interface Life {
  isOver: boolean
}

/** One phone: a database, a page and a sync worker, each a thread of its own that shares nothing. */
export class Phone {
  readonly name: string
  /** Who is logged in. */
  user: Member
  /** Everybody who was, with his number. */
  readonly users = new Map<string, number>()
  /** How the owner's own calendar is kept. */
  mode: StorageMode = 'cloud'
  isOnline = true
  /** By how much its clock is wrong, in milliseconds. */
  clockError = 0
  page?: Page
  private world: World
  private network: Network
  private options: Options
  private life: Life = { isOver: true }
  private opening = Promise.resolve()
  private statementsLeft = Infinity
  private endDatabase = () => {}
  /** Keeps the file in memory while the app is dead. */
  private disk: DatabaseSync
  private readonly files = memoryFiles()

  constructor(world: World, network: Network, options: Options) {
    this.name = options.name
    this.user = options.owner
    this.users.set(this.user.account, this.user.userId)
    this.world = world
    this.network = network
    this.options = options
    this.disk = new DatabaseSync(this.path)
  }

  get owner() {
    return this.options.owner
  }

  private get path() {
    return `file:${this.name}?mode=memory&cache=shared`
  }

  /** Starts the app, if it isn't running. */
  open() {
    return this.life.isOver ? (this.opening = this.start()) : this.opening
  }

  /** What the user does ends without a word when the app does. */
  async use<T>(act: (page: Page) => Promise<T>): Promise<T | undefined> {
    const { page } = this
    try {
      return page && (await act(page))
    } catch (error) {
      if (page === this.page) throw error
      return undefined
    }
  }

  private async start() {
    const { hearSaved } = this.options
    const life = (this.life = { isOver: false })
    this.statementsLeft = Infinity
    const database = this.startThread().startDatabase(this.surroundings(life), {
      path: this.path,
      live: () => this.live(life),
      hearSaved: (table, version, madeFrom) => hearSaved({ phone: this, table, madeFrom, ...version }),
    })
    this.endDatabase = database.end
    const [mine, theirs] = localPorts()
    database.connect(theirs)
    const { session } = this.user
    const page = await this.startThread().startPage(this.surroundings(life), {
      session,
      database: mine as unknown as MessagePort,
      makeWorker: () => this.makeWorker(life),
    })
    if (life.isOver) return
    this.page = page
    // Somebody has logged in meanwhile.
    if (session !== this.user.session) await page.logIn(this.user.session)
  }

  /** The app ends at once, or before the so manieth statement from now. */
  kill(statements = 0) {
    this.statementsLeft = statements
    if (!statements) this.end()
  }

  async logIn(account: string) {
    this.user = await this.options.family.logIn(this.name, account)
    this.users.set(account, this.user.userId)
    await this.use((page) => page.logIn(this.user.session))
  }

  setOnline(isOnline: boolean) {
    this.isOnline = isOnline
    this.page?.setOnline(isOnline)
  }

  throwAway() {
    this.end()
    this.disk.close()
  }

  private live(life: Life) {
    if (--this.statementsLeft < 0 && !life.isOver) this.end()
    if (life.isOver) throw new Error('The phone is dead')
  }

  private end() {
    this.life.isOver = true
    this.page = undefined
    this.endDatabase()
  }

  private startThread() {
    const { random } = this.world
    const getRandomValues = (numbers: Uint32Array) => numbers.map(() => random() * 2 ** 32)
    return this.options.startThread({ MessageChannel: LocalChannel, crypto: { getRandomValues }, console: this.log })
  }

  /** Shown when one seed is replayed. */
  private log = {
    debug() {},
    error: (...entry: unknown[]) => process.env.SEED && console.error(this.time, this.name, ...entry),
  }

  private get time() {
    return new Date(this.world.time).toISOString().slice(11, 23)
  }

  private makeWorker(page: Life): SyncWorker {
    let isEnded = false
    const life = {
      get isOver() {
        return isEnded || page.isOver
      },
    }
    const deliver = (ear: { onmessage: ((event: never) => void) | null }) => (data: unknown) =>
      queueMicrotask(() => life.isOver || ear.onmessage?.({ data } as never))
    const scope = { onmessage: null, postMessage: (data: unknown) => tellPage(data) }
    const worker = { onmessage: null, onerror: null, postMessage: deliver(scope), terminate: () => void (isEnded = true) }
    const tellPage = deliver(worker)
    this.startThread().startSync(this.surroundings(life), scope)
    return worker
  }

  /** Nothing reaches a thread that has ended. */
  private surroundings(life: Life): Surroundings {
    const { world, network } = this
    const line = { isOnline: () => this.isOnline && !life.isOver }
    return {
      clock: {
        now: () => world.time + this.clockError,
        steady: () => world.time,
        after: (milliseconds, run) => world.after(milliseconds, () => life.isOver || run()),
      },
      random: world.random,
      http: network.http(line),
      socket: network.socket(line),
      disk: this.files,
    }
  }
}

class LocalChannel {
  readonly port1
  readonly port2

  constructor() {
    ;[this.port1, this.port2] = localPorts()
  }
}

