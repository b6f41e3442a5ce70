import type { PhotoAsset } from '#app/platform/photo-library.ts'

export interface PickOptions {
  /** With 1 a new choice replaces the old one. */
  maxAssets: number
  /** Bits of `AssetKinds`; all of them without it. */
  kinds?: number
  /** So many assets are read at once. */
  pageSize?: number
  /** Columns. */
  gridCount?: number
  /** False leaves the selection as it is. */
  selectPredicate?: (asset: PhotoAsset, isSelected: boolean) => Promise<boolean | void> | boolean | void
  /** Marks what is in the cloud already, and takes no taps there; it may read reactive values. */
  isUploadCloud?: (asset: PhotoAsset) => boolean
}
