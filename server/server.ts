import type { ShownCode } from './accounts/desktop-login.ts'
import type { Analyses } from './assistant/analyses.ts'
import type { Minds } from './assistant/mind.ts'
import type { Chores } from './chores.ts'
import type { Database } from './database/database.ts'
import type { Feed } from './sync/feed.ts'
import type { Tries } from './tries.ts'
import type { Turns } from './turns.ts'
import type { World } from './world.ts'

/** What every part of the server works with. */
export interface Server {
  world: World
  startedAt: number
  database: Database
  feed: Feed
  tries: Tries
  turns: Turns
  chores: Chores
  analyses: Analyses
  minds: Minds
  loginCodes: Map<string, ShownCode>
  /** The shipped file with the record types; read anew when asked for, it may come later. */
  catalogueFile: string
  /** Lets any code log in to an account of its own in place of the WeChat service. */
  wechatStub: boolean
  /** Phones are told at each start that they can get this one. */
  newVersion?: string
}

export interface Device {
  id: number
  uuid: string
  publicKey: string
  pushId: string | null
  info: string
}

export type Texts = Record<string, string>

/** Whoever writes something. */
export interface Author {
  server: Server
  /** 0 while nobody is logged in. */
  userId: number
}

/** Who asks, and for what. */
export interface Call extends Author {
  device: Device
  /** False when he has logged out meanwhile, or somebody else has logged in. */
  isLoggedIn(): boolean
  params: Texts
  /** The last part of the request's path. */
  detail: string
  file?: Uint8Array
  /** The address by which the phone reaches this server, without a path. */
  origin: string
  /** Where the request came from. */
  address: string
}
