import { AssetKinds, photoLibrary } from '#app/platform/photo-library.ts'
import { pickTessalyAssets } from './pick-assets.ts'

/** One picture from the phone's library, as it was taken; nothing when the user goes back. */
export async function pickPhoto() {
  const [asset] = (await pickTessalyAssets({ maxAssets: 1, kinds: AssetKinds.image })) ?? []
  return asset && photoLibrary.original(asset.id)
}
