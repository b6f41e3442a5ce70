/*
 * Keeps a copy of what the photo library said about one photo, film or other asset. It is filled
 * either from the platform's PhotoAsset or from stored JSON, whose keys are in snake case, and
 * toJson writes the same keys that fromJson reads. The questions at the end, such as whether it is
 * a screenshot or where it was taken, are answered from these fields alone.
 */
import { realOrNull, toBoolean, toInteger, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { fromEpoch, now, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { required } from '#app/data/user/required.ts'
import { livePhoto, type PhotoAsset } from '#app/platform/photo-asset.ts'
import { LatLng } from './lat-lng.ts'

/**
 * Matched anywhere in the title and in any case, so "Screenshot_1.jpg" is found as well as a title
 * with 截屏 in it.
 */
const screenshotTitle = /screenshot|截屏|截圖|screen_shot|capture/i
const screenshotFolder = /screenshots|screen_shot/i

/** What the phone's photo library said of a photo or film, for the time when it has it no longer. */
export class QNAssetEntity {
  static readonly typeName = 'QNAssetEntity'
  id = ''
  /** 0 other, 1 image, 2 video, 3 audio. */
  typeInt = 0
  title?: string
  width = 0
  height = 0
  latitude?: number
  longitude?: number
  relativePath?: string
  mimeType?: string
  subType = 0
  /** Whole seconds; 0 for a photo. */
  duration = 0
  orientation = 0
  createDateTime: WallTime = ''
  createDateSecond?: number
  modifiedDateSecond?: number
  isFavorite = false
  albumType = 0

  /**
   * type and subtype are taken out first because they have other names here; the remaining fields
   * are copied as they are.
   */
  static formAssetEntity({ type, subtype, ...asset }: PhotoAsset) {
    // The library counts in seconds, fromEpoch gets milliseconds: 1,700,000,000 becomes
    // 1,700,000,000,000. A missing date or 0 gives the present time.
    const createDateTime = asset.createDateSecond ? fromEpoch(asset.createDateSecond * 1000) : now()
    const renamed = { typeInt: type, subType: subtype, createDateTime, albumType: 1 }
    return Object.assign(new QNAssetEntity(), asset, renamed)
  }

  /**
   * Only the id has no default. Numbers fall back to 0 and the creation time to now, while the
   * optional fields stay undefined.
   */
  static fromJson(json: JsonMap) {
    return Object.assign(new QNAssetEntity(), {
      id: required(json, 'id', toText),
      typeInt: toInteger(json.type_int) ?? 0,
      title: toText(json.title),
      width: toInteger(json.width) ?? 0,
      height: toInteger(json.height) ?? 0,
      latitude: toReal(json.latitude),
      longitude: toReal(json.longitude),
      relativePath: toText(json.relative_path),
      mimeType: toText(json.mime_type),
      subType: toInteger(json.sub_type) ?? 0,
      duration: toInteger(json.duration) ?? 0,
      orientation: toInteger(json.orientation) ?? 0,
      createDateTime: parseTime(json.create_date_time) ?? now(),
      createDateSecond: toInteger(json.create_date_second),
      modifiedDateSecond: toInteger(json.modified_date_second),
      isFavorite: toBoolean(json.is_favorite) ?? false,
      albumType: toInteger(json.album_type) ?? 0,
    })
  }

  /**
   * Optional fields that aren't set are written as null, so every key is there.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      type_int: this.typeInt,
      title: this.title ?? null,
      width: this.width,
      height: this.height,
      latitude: realOrNull(this.latitude),
      longitude: realOrNull(this.longitude),
      relative_path: this.relativePath ?? null,
      mime_type: this.mimeType ?? null,
      sub_type: this.subType,
      duration: this.duration,
      orientation: this.orientation,
      create_date_time: this.createDateTime,
      create_date_second: this.createDateSecond ?? null,
      modified_date_second: this.modifiedDateSecond ?? null,
      is_favorite: this.isFavorite,
      album_type: this.albumType,
    }
  }

  isLivePhoto() {
    // subType is a set of bits, so the flag is tested by itself and may stand beside others.
    return (this.subType & livePhoto) !== 0
  }

  /** Phones save their own screen as PNG, cameras never do. */
  isScreenshot() {
    const { title = '', relativePath = '', mimeType = '' } = this
    // One of the three signs is enough. The empty defaults matter: test() would read undefined as
    // the word "undefined", and includes() needs a text.
    return screenshotTitle.test(title) || screenshotFolder.test(relativePath) || mimeType.includes('image/png')
  }

  getPoint(): LatLng | undefined {
    const { latitude, longitude } = this
    // Compared with undefined because 0 is a valid coordinate, on the equator or the prime
    // meridian. One coordinate alone makes no point.
    return latitude === undefined || longitude === undefined ? undefined : new LatLng(latitude, longitude)
  }
}
registerType(QNAssetEntity)
