import type { Server } from '../server.ts'
import { type Row, rowWithId, toWire } from './rows.ts'
import type { Version } from './versions.ts'

export type RowsByKind = Record<string, Version[]>

interface Listener {
  userId: number
  deviceId: number
  hear(rows: RowsByKind): void
  /** Some user has changed his profile. */
  hearUser?(userId: number): void
  hearNews?(response: string, data: unknown): void
  /** Somebody has changed a post, said or done something to it, or changed these comments on it. */
  hearPost?(postId: number, commentIds: number[]): void
}

interface News {
  userId: number
  response: string
  data: unknown
}

/** Tells rows to whoever listens as they change. Nobody depends on it: the change streams hold everything. */
export class Feed {
  private listeners = new Set<Listener>()
  private changed = new Map<number, Set<number>>()
  /** Rows that the server changed by itself. */
  private unasked = new Set<number>()
  private changedUsers = new Set<number>()
  private changedPosts = new Map<number, number[]>()
  private news: News[] = []

  listen(listener: Listener) {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  note(rowId: number, readers: number[]) {
    for (const { userId } of this.listeners) {
      if (!readers.includes(userId)) continue
      this.changed.set(userId, (this.changed.get(userId) ?? new Set()).add(rowId))
    }
  }

  /** The device whose request led to the change doesn't know it. */
  noteUnasked(rowId: number) {
    this.unasked.add(rowId)
  }

  noteUser(userId: number) {
    this.changedUsers.add(userId)
  }

  notePost(postId: number, commentIds: number[] = []) {
    this.changedPosts.set(postId, [...(this.changedPosts.get(postId) ?? []), ...commentIds])
  }

  /** For all phones of the user. */
  tell(userId: number, response: string, data: unknown) {
    this.news.push({ userId, response, data })
  }

  forget() {
    this.news = []
    this.changed.clear()
    this.unasked.clear()
    this.changedUsers.clear()
    this.changedPosts.clear()
  }

  /** After the commit; the device that made the changes knows them. */
  deliver(server: Server, fromDevice: number) {
    const { changed, unasked } = this
    this.changed = new Map()
    const rows = new Map<number, Row | undefined>()
    const rowOf = (id: number) => rows.getOrInsertComputed(id, () => rowWithId(server, id))
    for (const { userId, deviceId, hear } of [...this.listeners]) {
      const news = [...(changed.get(userId) ?? [])].filter((id) => deviceId !== fromDevice || unasked.has(id))
      if (news.length) hear(byKind(news.flatMap((id) => rowOf(id) ?? [])))
    }
    for (const userId of this.changedUsers) for (const listener of this.listeners) listener.hearUser?.(userId)
    for (const [postId, commentIds] of this.changedPosts)
      for (const listener of this.listeners) if (listener.deviceId !== fromDevice) listener.hearPost?.(postId, commentIds)
    for (const { userId, response, data } of this.news)
      for (const listener of this.listeners) if (listener.userId === userId) listener.hearNews?.(response, data)
  }
}

export function byKind(rows: Row[]): RowsByKind {
  const groups = Object.entries(Object.groupBy(rows, ({ kind }) => kind))
  return Object.fromEntries(groups.map(([kind, group]) => [kind, group!.map(toWire)]))
}

/** One request's changes: all or none, and told to the others only when they are safe. */
export function commit<T>(server: Server, fromDevice: number, work: () => T): T {
  try {
    const result = server.database.transaction(work)
    server.feed.deliver(server, fromDevice)
    return result
  } finally {
    server.feed.forget()
  }
}
