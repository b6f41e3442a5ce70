import type { Server } from '../server.ts'

/** Addresses name a file, and some of them, further on, the film of a live photo or the first picture of a film. */
const address = /(\d{1,15})-(\d{1,15})\.[a-z0-9]+(?=(?:[^"\\\s]{0,500}?video(?:=|%3D)(\d{1,15}))?)/gi

/** More than a note can show; whoever sends more must not hold up the others. */
const mostFiles = 10_000

/** A file's own record doesn't keep it, unless it is what an album shows. */
const isShowing = (kind: string, { is_delete, source_type }: Record<string, unknown>) =>
  !is_delete && (kind !== 'DbFileInfo' || source_type === 'photo')

/** The files that a stored row shows, as "88-57". Nobody relies on its form: any text of it may name some. */
export function filesShownBy(kind: string, content = ''): Set<string> {
  const found = content.matchAll(address).take(mostFiles).toArray()
  if (!found.length || !isShowing(kind, JSON.parse(content))) return new Set()
  return new Set(found.flatMap(([, userId, ...numbers]) => numbers.filter(Boolean).map((number) => `${userId}-${number}`)))
}

/** Notes which files a row shows no longer, and that those which it shows anew are needed again. */
export function noteFiles({ database: { sql }, world }: Server, kind: string, before?: string, after?: string) {
  const now = Math.floor(world.now())
  const [old, shown] = [filesShownBy(kind, before), filesShownBy(kind, after)]
  for (const [userId, number] of numbersOf(old.difference(shown)))
    sql.run`INSERT OR REPLACE INTO files_let_go (user_id, number, since) VALUES (${userId}, ${number}, ${now})`
  for (const [userId, number] of numbersOf(shown.difference(old)))
    sql.run`DELETE FROM files_let_go WHERE user_id = ${userId} AND number = ${number}`
}

const numbersOf = (names: Set<string>) => [...names].map((name) => name.split('-').map(Number) as [number, number])
