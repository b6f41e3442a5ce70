/** Bits that say which kinds of assets are meant. */
export const AssetKinds = { image: 1, video: 2, audio: 4, all: 7 } as const

/** Bit of `subtype` in a photo that also has a short film. */
export const livePhoto = 8

export interface PhotoAsset {
  id: string
  /** 1 image, 2 video, 3 audio, 0 anything else. */
  type: number
  subtype: number
  /** The name of its file. */
  title: string
  width: number
  height: number
  /** Whole seconds; 0 for a photo. */
  duration: number
  orientation: number
  latitude?: number
  longitude?: number
  /** The folder, as in "DCIM/Camera/". */
  relativePath?: string
  mimeType?: string
  createDateSecond: number
  modifiedDateSecond: number
  isFavorite: boolean
}
