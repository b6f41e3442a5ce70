/*
 * Turns files into stored assets: it groups them by name, saves each original under a fresh key
 * and lets a reader chosen by type find size, length, date and small picture. The generator hands
 * out one asset at a time and starts on the next only when its consumer asks. It writes the parts
 * of an asset, but entering the asset in the library is left to the caller.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { debugLog } from '#app/base/log.ts'
import { filmStill } from './film-still.ts'
import { images } from '../images.ts'
import { mediaDuration } from '../media-duration.ts'
import { livePhoto, type PhotoAsset } from '../photo-asset.ts'
import { photoDetails } from './photo-details.ts'
import { savePart, smallSize, type StoredAsset } from './photo-stand-in.ts'

/**
 * The position is both the asset's type number and the index into readers, so the two lists must
 * keep the same order.
 */
const kinds = ['other', 'image', 'video', 'audio']
const small = { width: smallSize, height: smallSize }

/** Files of the same name, a photo and a film, are one live photo, as phones export them. One after another: many take long. */
export async function* importFiles(files: File[]) {
  for (const sameName of Map.groupBy(files, ({ name }) => name.replace(/\.\w+$/, '')).values()) {
    const photo = sameName.find((file) => typeOf(file) === 1)
    const film = sameName.find((file) => typeOf(file) === 2)
    if (photo && film) yield importLivePhoto(photo, film)
    else for (const file of sameName) yield importFile(file)
  }
}

/**
 * A type that isn't listed, or an empty one, gives -1, which is raised to 0, 'other'.
 */
const typeOf = ({ type }: File) => Math.max(0, kinds.indexOf(type.split('/')[0]!))

async function importLivePhoto(photo: File, film: File) {
  const asset = await importFile(photo)
  await savePart(asset.key, 'film', film)
  return { ...asset, subtype: livePhoto }
}

async function importFile(file: File): Promise<StoredAsset> {
  const key = String(generateUniqueId2())
  // From milliseconds to seconds. It stands unless the photo's own date replaces it below.
  const time = Math.floor(file.lastModified / 1000)
  await savePart(key, 'original', file)
  return {
    id: key,
    key,
    type: typeOf(file),
    subtype: 0,
    title: file.name,
    width: 0,
    height: 0,
    duration: 0,
    orientation: 0,
    relativePath: 'Pictures/',
    mimeType: file.type,
    createDateSecond: time,
    modifiedDateSecond: time,
    isFavorite: false,
    ...(await lookInto(file, key)),
  }
}

/** A file that this browser can't read is in the library all the same, without its size and small picture. */
async function lookInto(file: File, key: string): Promise<Partial<PhotoAsset>> {
  try {
    // The await keeps a reader's rejection inside this try; without it the catch would be passed
    // by.
    return await readers[typeOf(file)]!(file, key)
  } catch (error) {
    debugLog(`"${file.name}" can't be looked into`, { error, tag: 'PhotoLibrary' })
    return {}
  }
}

const readers = [async () => ({}), readPhoto, readFilm, readSound]

async function readPhoto(photo: File, key: string) {
  const size = await images.size(photo)
  await savePart(key, 'small', await images.fit(photo, small))
  return { ...size, ...(await photoDetails(photo)) }
}

async function readFilm(film: File, key: string) {
  const { still, duration, ...size } = await filmStill(film)
  await savePart(key, 'still', still)
  await savePart(key, 'small', await images.fit(still, small))
  return { ...size, duration: toSeconds(duration) }
}

async function readSound(sound: File) {
  const url = URL.createObjectURL(sound)
  const duration = await mediaDuration(url)
  URL.revokeObjectURL(url)
  return { duration: toSeconds(duration) }
}

/**
 * A missing length counts as 0, and 1500 becomes 2.
 */
const toSeconds = (milliseconds = 0) => Math.round(milliseconds / 1000)
