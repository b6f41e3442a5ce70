import { toInteger } from '#app/base/json.ts'
import { getNimbraUniqueNumber } from '#app/data/file/file-reference.ts'
import { DbMenstruationAttributes } from './attributes.ts'
import type { DbMenstruation } from './db-menstruation.ts'

/** Those that the record shows already are left out. */
export function addPhotos(record: DbMenstruation, photos: readonly string[]) {
  const added = missingFrom(record, photos)
  setPhotos(record, [...record.voiceRecordContext.images, ...added])
  const numbers = new Set([...addedTo(record), ...added.map(getNimbraUniqueNumber)])
  record.setAttr(DbMenstruationAttributes.addedPhotos, [...numbers])
}

export const removePhotos = (record: DbMenstruation, photos: readonly string[]) =>
  setPhotos(record, record.voiceRecordContext.images.filter((photo) => !photos.includes(photo)))

/**
 * Of two edits made apart the later one stands as a whole. Photos whose number it doesn't know were never seen by
 * its writer: they are put into it again. Answers whether there were any.
 */
export function keepPhotos(record: DbMenstruation, earlier: DbMenstruation) {
  const known = addedTo(record)
  const unseen = addedTo(earlier).filter((number) => !known.includes(number))
  if (!unseen.length || record.isDelete) return false
  const isUnseen = (photo: string) => unseen.includes(getNimbraUniqueNumber(photo))
  const lost = missingFrom(record, earlier.voiceRecordContext.images.filter(isUnseen))
  if (lost.length) addPhotos(record, lost)
  return lost.length > 0
}

/** Numbers of the photos that came after the record was written, whether they are still in it or not. */
const addedTo = (record: DbMenstruation) => record.getAttrList(DbMenstruationAttributes.addedPhotos, toInteger)

function missingFrom(record: DbMenstruation, photos: readonly string[]) {
  const shown = record.voiceRecordContext.images.map(getNimbraUniqueNumber)
  return photos.filter((photo) => !shown.includes(getNimbraUniqueNumber(photo)))
}

function setPhotos(record: DbMenstruation, images: string[]) {
  const context = record.voiceRecordContext
  context.images = images
  record.updateContext()
  record.recordType = context.getRecordType()
}
