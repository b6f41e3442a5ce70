/*
 * Finds a playable address for a slide's film or live photo motion, first in the phone's library,
 * then by its network address. Each look at a slide has its own Lifetime, which holds what the
 * search opened until the slide is left.
 */
import { shallowRef, watch } from 'vue'
import { Lifetime } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { getLivePhotoVideoUrl } from '#app/data/file/file-reference.ts'
import { getAssetEntity } from '#app/data/file/gallery-asset.ts'
import { getNimbraFilePathOrUrl } from '#app/data/file/pictures.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import type { Slide, Viewed } from './slide.ts'

type Find = (life: Lifetime, of: Viewed) => Promise<string | undefined>

/** The film's address while its slide is looked at. */
export function useFilmSource(slide: Slide, find: Find) {
  const url = shallowRef<string>()
  const look = async (isLookedAt: boolean, _: unknown, onCleanup: (clean: () => void) => void) => {
    url.value = undefined
    if (!isLookedAt) return
    const life = new Lifetime()
    let isOver = false
    // Registered before the search is awaited, so that leaving during it is noticed.
    onCleanup(() => {
      isOver = true
      life.close()
    })
    const found = await findOrLog(find(life, slide.of))
    // A late search may have added an object URL after the first close, so its lifetime is closed
    // again and the address is dropped.
    if (isOver) life.close()
    else url.value = found
  }
  watch(() => slide.isLookedAt, look, { immediate: true })
  return url
}

async function findOrLog(finding: ReturnType<Find>) {
  try {
    // An empty address counts as none.
    return (await finding) || undefined
  } catch (error) {
    debugLog('A film was not found', { error, tag: 'viewer' })
    return undefined
  }
}

const addressOf = (of: Viewed) => (typeof of === 'string' ? of : of.getNetworkUri())

/** From the phone's photo library if it is there. */
export const findFilm: Find = async (life, of) =>
  (await findInLibrary(life, of, photoLibrary.original)) ?? getNimbraFilePathOrUrl(life, addressOf(of))

/** The few moments around a live photo. */
export const findMotion: Find = async (life, of) => {
  const found = await findInLibrary(life, of, photoLibrary.motionVideo)
  const address = found ? undefined : getLivePhotoVideoUrl(addressOf(of))
  return address ? getNimbraFilePathOrUrl(life, address) : found
}

async function findInLibrary(life: Lifetime, of: Viewed, read: (id: string) => Promise<Blob | undefined>) {
  // A plain string has no library asset, so it goes straight to the network address.
  const asset = typeof of === 'string' ? undefined : await getAssetEntity(of)
  const file = asset && (await read(asset.id))
  if (!file) return undefined
  const url = URL.createObjectURL(file)
  // An object URL keeps its blob in memory until it is revoked.
  life.own(() => URL.revokeObjectURL(url))
  return url
}
