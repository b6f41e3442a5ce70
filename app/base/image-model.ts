/*
 * Turns the server's row for an uploaded image into a typed object and back. `fromJson` reads
 * leniently, so a missing value ends as undefined, and `toJson` writes it as null under the same
 * snake_case key.
 */
import { toInteger, toText, type JsonMap } from './json.ts'

/** An uploaded image as the server lists it. */
export class ImageModel {
  id?: number
  createdAt?: unknown
  updatedAt?: unknown
  userId?: number
  url?: string
  fileSize?: number
  imageInfo?: string
  sourceType?: string
  sourceId?: number

  static fromJson(json: JsonMap) {
    // An id beyond 2^53 makes `toInteger` throw, so such a row fails as a whole. The two times are
    // kept as they came, unconverted.
    return Object.assign(new ImageModel(), {
      id: toInteger(json.id),
      createdAt: json.created_at,
      updatedAt: json.updated_at,
      userId: toInteger(json.user_id),
      url: toText(json.url),
      fileSize: toInteger(json.file_size),
      imageInfo: toText(json.image_info),
      sourceType: toText(json.source_type),
      sourceId: toInteger(json.source_id),
    })
  }

  /** The address of a small version. */
  get thumbPath() {
    return this.url ? `${this.url}?size=320x320` : ''
  }

  toJson(): JsonMap {
    // No key is left out here, unlike `record` in json-form.ts, which drops what is undefined.
    return {
      id: this.id ?? null,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      user_id: this.userId ?? null,
      url: this.url ?? null,
      file_size: this.fileSize ?? null,
      image_info: this.imageInfo ?? null,
      source_type: this.sourceType ?? null,
      source_id: this.sourceId ?? null,
    }
  }
}
