import { noteFiles } from '../files/file-names.ts'
import type { Server } from '../server.ts'
import type { Standing, Version } from './versions.ts'

/** A calendar's members share a row; outside calendars (0) it belongs to its owner alone. */
export interface Place {
  calendarId: number
  ownerId: number
}

export interface Row extends Standing, Place {
  id: number
  kind: string
  uuid: number
}

/** As `SELECT *` gives it. */
interface Stored {
  id: number
  kind: string
  calendar_id: number
  owner_id: number
  uuid: number
  updated_at: string
  edited_at: string
  edit: string
  content: string
}

export const fromStored = (stored: unknown) => {
  const { id, kind, uuid, calendar_id, owner_id, edited_at, edit, content } = stored as Stored
  const version = JSON.parse(content) as Version
  return { id, kind, uuid, calendarId: calendar_id, ownerId: owner_id, editedAt: edited_at, edit, version }
}

const maybe = (stored: unknown): Row | undefined => (stored ? fromStored(stored) : undefined)

export const rowWithId = ({ database: { sql } }: Server, id: number) =>
  maybe(sql.get`SELECT * FROM rows WHERE id = ${id}`)

/**
 * Finds it by uuid. A tag may have got another one: then by id, if it has the same name. By the id alone it could be
 * another row: a server that was set back to an earlier copy gives new ones the ids of those that it has lost.
 */
export const rowAt = ({ database: { sql } }: Server, kind: string, { uuid, id, name }: Partial<Version>, place: Place) =>
  maybe(
    sql.get`SELECT * FROM rows WHERE kind = ${kind} AND uuid = ${Number(uuid)}
      AND calendar_id = ${place.calendarId} AND owner_id = ${place.ownerId}` ??
      sql.get`SELECT * FROM rows WHERE id = ${Number(id ?? 0)} AND kind = ${kind}
      AND kind = 'DbTags' AND content ->> 'name' = ${String(name)} AND calendar_id = ${place.calendarId} AND owner_id = ${place.ownerId}`,
  )

/** Writes without telling anyone; `id` 0 makes a new row. */
export function writeRow(server: Server, row: Row): Row {
  const { sql } = server.database
  const { id, kind, uuid, calendarId, ownerId, editedAt, edit = '', version } = row
  const { local_id: _, ...written } = version
  const content = JSON.stringify(written)
  const before = id ? sql.get`SELECT content FROM rows WHERE id = ${id}` : undefined
  noteFiles(server, kind, before && String(before.content), content)
  if (id) {
    sql.run`UPDATE rows SET uuid = ${uuid}, updated_at = ${version.updated_at}, edited_at = ${editedAt},
      edit = ${edit}, content = ${content} WHERE id = ${id}`
    return row
  }
  const { lastInsertRowid } = sql.run`
    INSERT INTO rows (kind, uuid, calendar_id, owner_id, updated_at, edited_at, edit, content)
    VALUES (${kind}, ${uuid}, ${calendarId}, ${ownerId}, ${version.updated_at}, ${editedAt}, ${edit}, ${content})`
  return { ...row, id: Number(lastInsertRowid) }
}

/** The row as phones get it: complete, clean, and without the local id of the phone that made it. */
export const toWire = ({ id, calendarId, version }: Row): Version => ({
  ...version,
  id,
  calendar_id: calendarId || Number(version.calendar_id ?? 0),
  is_sync: true,
  is_permanent_sync: false,
  error: null,
})
