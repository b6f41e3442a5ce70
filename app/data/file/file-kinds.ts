import type { EnumOf } from '#app/base/enums.ts'

export const DbFileInfoFileType = { image: 'image', video: 'video', audio: 'audio', other: 'other' } as const
export type DbFileInfoFileType = EnumOf<typeof DbFileInfoFileType>

/** Where a file came from and what shows it; also a folder of its address. */
export const DbFileInfoSourceType = {
  /** Only holds a place, such as that of the add button. */
  none: 'none',
  /** The calendar's album. */
  photo: 'photo',
  task: 'task',
  record: 'record',
  post: 'post',
  page: 'page',
  birthday: 'birthday',
  countdown: 'countdown',
  avatar: 'avatar',
  note: 'note',
  videoThumbnail: 'videoThumbnail',
  /** The film of a live photo. */
  livePhoto: 'livePhoto',
  /** An entry of the phone's photo library, for the smart album; it never leaves the phone. */
  importAlbum: 'importAlbum',
  cover: 'cover',
  /** Wraps an address for which this phone has no file record. */
  networkImage: 'networkImage',
  other: 'other',
} as const
export type DbFileInfoSourceType = EnumOf<typeof DbFileInfoSourceType>

export const DbFileInfoAttribute = {
  videoThumbnailUrl: 'videoThumbnailUrl',
  videoThumbnailUuid: 'videoThumbnailUuid',
  videoThumbnailUniqueNumber: 'videoThumbnailUniqueNumber',
  livePhotoVideoUniqueNumber: 'livePhotoVideoUniqueNumber',
  /** On a thumbnail: its video. */
  videoUuid: 'videoUuid',
  /** On either half of a live photo: the other one. */
  livePhotoUuid: 'livePhotoUuid',
  livePhotoVideoUrl: 'livePhotoVideoUrl',
  needAIAnalysis: 'needAIAnalysis',
  isLivePhoto: 'isLivePhoto',
  isScreenshot: 'isScreenshot',
  isAssetEntityDeleted: 'isAssetEntityDeleted',
  importPhotoSubType: 'importPhotoSubType',
} as const
export type DbFileInfoAttribute = EnumOf<typeof DbFileInfoAttribute>
