import { toBoolean, toInteger, toReal, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** What is wanted of a picture. It may come from the server, with the place that the picture is for. */
export class UploadConfig {
  static readonly typeName = 'UploadConfig'
  title = '编辑封面'
  needCrop = false
  /** The picture is shown in a circle; what is kept of it is a rectangle all the same. */
  isCircle = false
  /** Width by height; a square without it. */
  aspectRatio?: number
  widthLimit?: number
  heightLimit?: number
  /** The picked picture. */
  file?: File

  static of(values: Partial<UploadConfig>) {
    return Object.assign(new UploadConfig(), values)
  }

  static fromJson(json: JsonMap) {
    return UploadConfig.of({
      needCrop: toBoolean(json.needCrop) ?? false,
      isCircle: toBoolean(json.isCircle) ?? false,
      aspectRatio: toReal(json.aspectRatio),
      widthLimit: toInteger(json.widthLimit),
      heightLimit: toInteger(json.heightLimit),
    })
  }

  toJson(): JsonMap {
    return {
      needCrop: this.needCrop,
      isCircle: this.isCircle,
      widthLimit: this.widthLimit ?? null,
      heightLimit: this.heightLimit ?? null,
      aspectRatio: this.aspectRatio ?? null,
    }
  }
}
registerType(UploadConfig)
