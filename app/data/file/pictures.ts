import { debugLog } from '#app/base/log.ts'
import { files, type Owner } from '#app/platform/files.ts'
import { images } from '#app/platform/images.ts'
import { DbFileInfo } from './db-file-info.ts'
import { DbFileInfoAttribute, DbFileInfoSourceType } from './file-kinds.ts'
import {
  getVideoThumbnailUrl,
  isVideo,
  readReference,
  toNetworkAddress,
  toNimbraLocalFile,
  toSmallAddress,
} from './file-reference.ts'
import { PicturePool, type Picture } from './picture-pool.ts'
import { smallCopy } from './small-copies.ts'

export type { Picture } from './picture-pool.ts'

interface Wish {
  /** The longer side of its place on the page; without one the whole picture is shown. */
  size?: number
}

const pool = new PicturePool()
const logo = '/assets/images/logo.svg'

/**
 * What a page shows for a file record or for the address that an entry keeps, until the owner ends. The app's logo
 * stands for what has no picture.
 */
export function getImageProvider(owner: Owner, of: DbFileInfo | string, { size }: Wish = {}): Picture {
  const pixels = size && sizeFor(size)
  if (isPhoneOnly(of)) return pool.open(`${of.photoId} ${pixels}`, () => orLogo(assetPicture(of, pixels)), owner)
  const reference = typeof of === 'string' ? of : referenceOf(of)
  return pool.open(`${reference} ${pixels}`, () => orLogo(picture(reference, pixels)), owner)
}

/** For players: from this phone when it has the file. */
export async function getNimbraFilePathOrUrl(owner: Owner, reference: string): Promise<string> {
  const path = toNimbraLocalFile(reference)
  return (path && (await files.url(path, owner))) || toNetworkAddress(reference)
}

/** Few sizes, so that pages share their copies. */
const sizeFor = (size: number) => 2 ** Math.ceil(Math.log2(size * (globalThis.devicePixelRatio ?? 1)))

const isPhoneOnly = (of: DbFileInfo | string): of is DbFileInfo =>
  typeof of !== 'string' && of.sourceType === DbFileInfoSourceType.importAlbum

const referenceOf = (info: DbFileInfo) =>
  info.getAttr<string>(DbFileInfoAttribute.videoThumbnailUrl) ?? info.getNetworkUri()

async function orLogo(making: Promise<Blob | string | undefined>) {
  try {
    const made = (await making) ?? logo
    return typeof made === 'string' ? made : URL.createObjectURL(made)
  } catch (error) {
    debugLog('A picture could not be made', { error, tag: 'pictures' })
    return logo
  }
}

/** Few lie in the phone's library alone: what reads that comes with the first of them. */
const assetPicture = async (info: DbFileInfo, pixels?: number) => (await import('./gallery-asset.ts')).pictureOfAsset(info, pixels)

async function picture(reference: string, pixels?: number): Promise<Blob | string | undefined> {
  if (reference.startsWith('assets/')) return `/${reference.replace(/\.\w+$/, '.svg')}`
  const still = isVideo(reference) ? getVideoThumbnailUrl(reference) : reference
  if (!still || !readReference(still)) return still?.startsWith('http') ? toNetworkAddress(still) : still
  return pixels ? ((await smallCopy(still, pixels)) ?? toSmallAddress(still, pixels)) : wholePicture(still)
}

/** More than cameras take: only the form changes. */
const allPixels = 4096

/** Few browsers read HEIC: they get a JPEG, made here or by the server. */
async function wholePicture(reference: string) {
  const path = toNimbraLocalFile(reference)
  const file = path && (await files.read(path))
  const isHeic = /^hei[cf]$/i.test(readReference(reference)!.fileExt)
  if (!isHeic) return file || toNetworkAddress(reference)
  return file ? images.fit(file, { width: allPixels, height: allPixels }) : toSmallAddress(reference, allPixels)
}
