import { generateUniqueId2 } from '#app/base/ids.ts'
import { toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { required } from '#app/data/user/required.ts'
import { saveAll } from '#app/store/row.ts'
import type { DbFileInfo } from './db-file-info.ts'

/** What the user wrote about photos that belong together, for himself: it lies with the first of them. */
export class ImportGalleryTextEditorModel {
  static readonly typeName = 'ImportGalleryTextEditorModel'
  text = ''
  /** Of the last change. */
  dateTime?: WallTime
  uniqueNumber = 0

  static fromJson(json: JsonMap) {
    return Object.assign(new ImportGalleryTextEditorModel(), {
      text: required(json, 'text', toText),
      dateTime: parseTime(json.dateTime),
      uniqueNumber: toInteger(json.uniqueNumber) ?? 0,
    })
  }

  toJson(): JsonMap {
    return { text: this.text, dateTime: this.dateTime?.slice(0, 19) ?? null, uniqueNumber: this.uniqueNumber }
  }
}
registerType(ImportGalleryTextEditorModel)

const textOf = (photo: DbFileInfo) => photo.findAttr(ImportGalleryTextEditorModel)?.text.trim() ?? ''

/** Photos that came together later bring their notes with them. */
export const noteOf = (photos: readonly DbFileInfo[]) =>
  (photos[0] && textOf(photos[0])) || photos.map(textOf).filter(Boolean).join('\n')

/** The photos as they were when `noteOf` was read: its text takes the place of all their notes. */
export async function saveNote([first, ...others]: readonly DbFileInfo[], text: string) {
  if (!first) return
  const uniqueNumber = first.findAttr(ImportGalleryTextEditorModel)?.uniqueNumber || generateUniqueId2()
  first.setAttrObj(Object.assign(new ImportGalleryTextEditorModel(), { text, dateTime: now(), uniqueNumber }))
  const outdated = others.filter((photo) => photo.containsKey(ImportGalleryTextEditorModel.typeName))
  for (const photo of outdated) photo.removeAttr(ImportGalleryTextEditorModel.typeName)
  await saveAll([first, ...outdated], { isSync: false })
}
