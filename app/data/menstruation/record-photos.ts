import { toInteger, toMap } from '#app/base/json.ts'
import { getNimbraUniqueNumber } from '#app/data/file/file-reference.ts'
import { DbMenstruationAttributes } from './attributes.ts'
import type { DbMenstruation } from './db-menstruation.ts'

/** How often a photo was put into the record or taken out of it, by its name. */
type Changes = Record<string, number>

/** Those that the record shows already are left out. */
export function addPhotos(record: DbMenstruation, photos: readonly string[]) {
  const { images } = record.voiceRecordContext
  const added = photos.filter((photo) => !isAmong(images, photo))
  noteChanges(record, added)
  setPhotos(record, [...images, ...added])
}

/**
 * The photos in the order that somebody has given them since `before`, some of them twice. What was put in or taken out
 * elsewhere meanwhile stays so.
 */
export function arrangePhotos(record: DbMenstruation, before: readonly string[], photos: readonly string[]) {
  const { images } = record.voiceRecordContext
  const [added, removed] = [photos.filter((photo) => !isAmong(before, photo)), before.filter((photo) => !isAmong(photos, photo))]
  noteChanges(record, [...added, ...removed])
  const kept = photos.filter((photo) => isAmong(images, photo) || isAmong(added, photo))
  setPhotos(record, [...kept, ...images.filter((photo) => !isAmong(before, photo) && !isAmong(kept, photo))])
}

/**
 * Of two edits made apart one stands as a whole. Photos that were put in or taken out without its writer's knowledge
 * are put in or taken out again. Answers whether there were any. What `writer` knew counts, where the record itself was
 * joined from both.
 */
export function keepPhotos(record: DbMenstruation, other: DbMenstruation, writer = record) {
  const known = changesOf(writer)
  const unseen = Object.entries(changesOf(other)).filter(([name, count]) => count > (known[name] ?? 0))
  if (!unseen.length || record.isDelete) return false
  const names = new Set(unseen.map(([name]) => name))
  const isUnseen = (photo: string) => names.has(nameOf(photo))
  const [ours, theirs] = [record, other].map(({ voiceRecordContext }) => voiceRecordContext.images) as [string[], string[]]
  const kept = ours.filter((photo) => !isUnseen(photo) || isAmong(theirs, photo))
  const lost = theirs.filter((photo) => isUnseen(photo) && !isAmong(ours, photo))
  setPhotos(record, [...kept, ...lost])
  record.setAttr(DbMenstruationAttributes.photoChanges, { ...changesOf(record), ...Object.fromEntries(unseen) })
  return true
}

/** A photo's address may change, its number doesn't. */
const nameOf = (photo: string) => String(getNimbraUniqueNumber(photo) ?? photo)

const isAmong = (photos: readonly string[], photo: string) => photos.some((other) => nameOf(other) === nameOf(photo))

function changesOf(record: DbMenstruation): Changes {
  const stored = Object.entries(record.getAttr(DbMenstruationAttributes.photoChanges, toMap) ?? {})
  return Object.fromEntries(stored.map(([name, count]) => [name, toInteger(count) ?? 0]))
}

function noteChanges(record: DbMenstruation, photos: readonly string[]) {
  const before = changesOf(record)
  const changed = photos.map(nameOf).map((name) => [name, (before[name] ?? 0) + 1])
  record.setAttr(DbMenstruationAttributes.photoChanges, { ...before, ...Object.fromEntries(changed) })
}

function setPhotos(record: DbMenstruation, images: string[]) {
  const context = record.voiceRecordContext
  context.images = images
  record.updateContext()
  record.recordType = context.getRecordType()
}
