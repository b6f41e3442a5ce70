import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { permissions, type PermissionStatus } from '#app/platform/permissions.ts'
import { photoLibrary, type Album, type PhotoAsset } from '#app/platform/photo-library.ts'
import type { PickOptions } from './pick-options.ts'
import { Thumbnails } from './thumbnails.ts'

/** Reads the phone's library page by page and knows what the user has chosen in it. */
export class PhotoPickerController extends BaseController<PickOptions, readonly PhotoAsset[]> {
  access: PermissionStatus = 'granted'
  /** The library has answered for the first time. */
  isReady = false
  isAlbumListOpen = false
  albums: readonly Album[] = []
  album?: Album
  /** How often the user has chosen one. */
  albumChoices = 0
  /** What has been read of the album, newest first. */
  assets: readonly PhotoAsset[] = []
  /** In the order of choosing. */
  selected: readonly PhotoAsset[] = []
  readonly opening = new MoreRows(async () => {
    await this.refresh()
    return false
  })
  readonly thumbnails = this.own(new Thumbnails())

  override async onInit() {
    this.own(photoLibrary.onChange(() => this.refresh()))
    this.own(lifecycle.onChange((state) => state === 'resumed' && this.refresh()))
    await this.opening.load()
  }

  get options() {
    const defaults = { kinds: undefined, pageSize: 90, gridCount: 3 }
    return { ...defaults, ...this.argv }
  }

  get isFull() {
    const { maxAssets } = this.options
    return maxAssets > 1 && this.selected.length >= maxAssets
  }

  /** Its place in the selection, from 1; 0 when it isn't chosen. */
  numberOf({ id }: PhotoAsset) {
    return this.selected.findIndex((asset) => asset.id === id) + 1
  }

  async selectAsset(asset: PhotoAsset) {
    const isSelected = this.numberOf(asset) > 0
    if ((await this.options.selectPredicate?.(asset, isSelected)) === false) return
    const others = this.selected.filter(({ id }) => id !== asset.id)
    if (isSelected) this.selected = others
    else if (this.options.maxAssets === 1) this.selected = [asset]
    else if (!this.isFull) this.selected = [...others, asset]
  }

  async openAlbum(album: Album) {
    this.album = album
    this.albumChoices++
    this.isAlbumListOpen = false
    const assets = await this.read(0)
    if (this.album === album) this.assets = assets
  }

  /** An answer that something else has overtaken is dropped. */
  async loadMore() {
    const { assets, album } = this
    if (assets.length >= (album?.count ?? 0)) return
    const next = await this.read(Math.ceil(assets.length / this.options.pageSize))
    if (this.assets === assets) this.assets = [...assets, ...next]
  }

  confirm() {
    this.popAndBack(this.selected)
  }

  /** Shows what is chosen at full size, the latest first; the user can confirm there, too. */
  async preview() {
    const props = { controller: this, assets: this.selected.toReversed() }
    const isConfirmed = await openWith(() => import('./AssetPreview.vue'), ({ default: view }) => push(view, { props }))
    if (isConfirmed) this.confirm()
  }

  /** The library has changed, or the user comes back and may have changed what the app can see of it. */
  private async refresh() {
    this.access = await permissions.status('photos')
    // Behind the list lies what the user has just let the app see.
    if (this.access === 'limited') this.isAlbumListOpen = false
    this.albums = await photoLibrary.albums(this.options.kinds)
    const album = this.albums.find(({ id }) => id === this.album?.id) ?? this.albums[0]
    this.album = album
    const assets = album ? await this.readAgain() : []
    if (this.album?.id === album?.id) this.assets = assets
    this.selected = await existing(this.selected)
    this.isReady = true
  }

  private readAgain() {
    const { pageSize } = this.options
    return this.read(0, Math.max(1, Math.ceil(this.assets.length / pageSize)) * pageSize)
  }

  private read(page: number, size = this.options.pageSize) {
    return photoLibrary.page(page, size, { album: this.album?.id, kinds: this.options.kinds })
  }
}

async function existing(assets: readonly PhotoAsset[]) {
  const found = await Promise.all(assets.map(({ id }) => photoLibrary.asset(id)))
  return found.filter((asset) => asset !== undefined)
}
