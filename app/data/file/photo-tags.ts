import { toBoolean, toInteger, toReal, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** Who is on a photo, and how good it is: an attribute that a file may bring with it. */
export class PhotoTags {
  static readonly typeName = 'PhotoTags'
  hasFace = false
  faceCount = 0
  isGroupPhoto = false
  faceQuality = 0
  quality = 0

  static fromJson({ hasFace, faceCount, isGroupPhoto, faceQuality, quality }: JsonMap) {
    return Object.assign(new PhotoTags(), {
      hasFace: toBoolean(hasFace) ?? false,
      faceCount: toInteger(faceCount) ?? 0,
      isGroupPhoto: toBoolean(isGroupPhoto) ?? false,
      faceQuality: toReal(faceQuality) ?? 0,
      quality: toReal(quality) ?? 0,
    })
  }

  toJson(): JsonMap {
    const { hasFace, faceCount, isGroupPhoto, faceQuality, quality } = this
    return { hasFace, faceCount, isGroupPhoto, faceQuality, quality }
  }
}
registerType(PhotoTags)
