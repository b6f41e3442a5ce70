import { chooseFiles } from './file-chooser.ts'
import type { Picture } from './pictures/image-work.ts'
import { images } from './images.ts'
import { permissions, type PermissionStatus } from './permissions.ts'
import { AssetKinds, type PhotoAsset } from './photo-asset.ts'
import { photoStandIn } from './photos/photo-stand-in.ts'

export { AssetKinds, livePhoto, type PhotoAsset } from './photo-asset.ts'

export interface Album {
  /** The name of its folder; "" in the album that holds every asset. */
  id: string
  name: string
  count: number
}

interface PhotoQuery {
  album?: string
  kinds?: number
}

/** The phone's photos, newest first, as far as the user lets the app see them. */
export const photoLibrary = {
  standIn: photoStandIn,

  /** Whether the app sees every photo: without that it can't tell a deleted one from one that it may not see. */
  async isOpen() {
    const access = await permissions.status('photos')
    return access === 'granted' || (access === 'limited' && photoStandIn.isOpen())
  },

  /** Asks for every photo; the answer may be `limited` all the same. */
  async requestAll(): Promise<PermissionStatus> {
    const access = await permissions.request('photos')
    if (access !== 'limited' || (await permissions.request('allPhotos')) !== 'granted') return access
    await photoStandIn.open()
    return 'granted'
  },

  /** First the album of all assets, then the folders, but none without assets of these kinds. */
  async albums(kinds: number = AssetKinds.all): Promise<Album[]> {
    const assets = await find({ kinds })
    if (assets.length === 0) return []
    const folders = [...Map.groupBy(assets, albumOf)]
    return [
      { id: '', name: 'Recent', count: assets.length },
      ...folders.map(([name, { length }]) => ({ id: name, name, count: length })),
    ]
  },

  count: async (query?: PhotoQuery) => (await find(query)).length,

  /** Page 0 holds the newest. An empty page is past the end. */
  page: async (page: number, size: number, query?: PhotoQuery) =>
    (await find(query)).slice(page * size, (page + 1) * size),

  asset: async (id: string): Promise<PhotoAsset | undefined> => (await reachable()).find((asset) => asset.id === id),

  /** Fits into the box; of a film it is the first picture. Nothing when the asset is gone. */
  async thumbnail(id: string, picture: Picture) {
    const still = await photoStandIn.still(id, Math.max(picture.width, picture.height))
    return still && images.fit(still, picture)
  },

  original: (id: string) => photoStandIn.original(id),

  /** The short film of a live photo. */
  motionVideo: (id: string) => photoStandIn.film(id),

  /** Hears how many assets there are whenever the library changes. */
  onChange: photoStandIn.onChange,

  /** With limited access the user chooses here what the app may see. Call it right after a tap. */
  async chooseAccessible() {
    await photoStandIn.add(await chooseFiles({ accept: 'image/*,video/*,audio/*', multiple: true }))
  },
}

async function reachable(): Promise<PhotoAsset[]> {
  const access = await permissions.status('photos')
  return access === 'granted' || access === 'limited' ? photoStandIn.assets() : []
}

const find = async (query: PhotoQuery = {}) => (await reachable()).filter((asset) => isWanted(asset, query))

function isWanted(asset: PhotoAsset, { album, kinds = AssetKinds.all }: PhotoQuery) {
  if (!(kinds & kindBits[asset.type]!)) return false
  return !album || albumOf(asset) === album
}

const kindBits = [0, AssetKinds.image, AssetKinds.video, AssetKinds.audio]

const albumOf = ({ relativePath = '' }: PhotoAsset) => relativePath.split('/').findLast(Boolean) ?? 'Pictures'
