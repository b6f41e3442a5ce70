import { getUserId } from '#app/base/login.ts'
import { albumPhotos, indexPhotos } from '#app/data/file/album-photos.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import type { PhotoAsset } from '#app/platform/photo-library.ts'

/** Takes photos of the library into the user's index of it. */
export const takeIntoIndex = (assets: readonly PhotoAsset[], userId = getUserId()) =>
  indexPhotos({ userId, deviceId: UserSession.instance.deviceId, assets }, { silent: true })

/** What the index has of chosen photos, in the order of choosing. */
export async function indexedPhotos(assets: readonly PhotoAsset[]) {
  await takeIntoIndex(assets)
  const ids = assets.map(({ id }) => id)
  const photos = await albumPhotos().where(({ photoId }) => photoId.isIn(ids)).find()
  return ids.flatMap((id) => photos.find(({ photoId }) => photoId === id) ?? [])
}
