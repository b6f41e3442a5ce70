import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { originFiles } from '../storage/file-store.ts'
import { openKeyValues } from '../key-values.ts'
import { showJourney } from '../phone-state.ts'
import type { PhotoAsset } from '../photo-asset.ts'

export interface StoredAsset extends PhotoAsset {
  /** Names its files. Several assets may share them, so that a test can have thousands. */
  key: string
}

/** All have an original, a live photo also a film, a film a still, and what can be seen a small picture. */
type Part = 'original' | 'film' | 'still' | 'small'

export const smallSize = 400
const atOnce = 20

const stored = openKeyValues('photo-library')
const hearers = new Set<(count: number) => void>()
let loaded: Promise<StoredAsset[]> | undefined
/** Whoever asks meanwhile waits. */
let filling: Promise<unknown> | undefined

/** No page reaches the photos of its device. This library holds what the user, the demo or a test puts in. */
export const photoStandIn = {
  async assets() {
    await filling
    return (loaded ??= load())
  },

  /** Many arrive a few at a time. */
  async add(files: File[]) {
    const { importFiles } = await import('./photo-import.ts')
    const assets: StoredAsset[] = []
    for await (const asset of importFiles(files))
      if (assets.push(asset) % atOnce === 0) await photoStandIn.put(assets.slice(-atOnce))
    await photoStandIn.put(assets.slice(assets.length - (assets.length % atOnce)))
    return assets
  },

  isOpen: async () => (await stored.get('isOpen')) === true,

  /** From now on the app sees everything; a library in which the user has nothing yet gets photos to try the album with. */
  async open() {
    await stored.set('isOpen', true)
    filling ??= fill().catch((error) => debugLog('There are no sample photos', { error, tag: 'PhotoLibrary' }))
  },

  put: (assets: StoredAsset[]) => change((all) => [...all, ...assets]),

  remove: (ids: string[]) => change((all) => all.filter(({ id }) => !ids.includes(id))),

  async original(id: string) {
    const asset = await find(id)
    const file = asset && (await readPart(asset, 'original'))
    return file && new File([file], asset.title, { type: asset.mimeType, lastModified: file.lastModified })
  },

  async film(id: string) {
    const asset = await find(id)
    const file = asset && (await readPart(asset, 'film'))
    return file && new File([file], asset.title.replace(/\.\w+$/, '.MOV'))
  },

  /** A picture to draw one of this size from. */
  async still(id: string, size: number) {
    const asset = await find(id)
    if (!asset) return undefined
    const small = size <= smallSize && (await readPart(asset, 'small'))
    return small || (await readPart(asset, 'still')) || readPart(asset, 'original')
  },

  onChange(hear: (count: number) => void): Cancel {
    hearers.add(hear)
    return () => hearers.delete(hear)
  },
}

showJourney('photoLibrary', photoStandIn)

const find = async (id: string) => (await photoStandIn.assets()).find((asset) => asset.id === id)

export const savePart = (key: string, part: Part, content: Blob) =>
  originFiles.write(pathOf(key, part), content)

const readPart = ({ key }: StoredAsset, part: Part) => originFiles.read(pathOf(key, part))

const pathOf = (key: string, part: Part) => `PhotoLibrary/${part}/${key}`

async function fill() {
  if ((await load()).length) return
  const { samplePhotos } = await import('./sample-photos.ts')
  await photoStandIn.put(await samplePhotos())
}

async function load() {
  const assets = ((await stored.get('assets')) ?? []) as StoredAsset[]
  return assets.sort((a, b) => b.createDateSecond - a.createDateSecond)
}

async function change(edit: (all: StoredAsset[]) => StoredAsset[]) {
  await stored.update('assets', (old) => edit((old ?? []) as StoredAsset[]))
  loaded = load()
  const { length } = await loaded
  for (const hear of [...hearers]) hear(length)
}
