import { temporalReady } from '#app/base/temporal.ts'
import { openApp } from '#app/kit/testing/open-app.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { pickTessalyAssets } from '../pick-assets.ts'

const library = photoLibrary.standIn
let picked: Promise<readonly PhotoAsset[] | undefined>

/** Opens the picker over as many photos; the newest has the highest number. */
export async function open(count: number) {
  await temporalReady
  const canvas = new OffscreenCanvas(600, 400)
  canvas.getContext('2d')!.fillRect(0, 0, 300, 400)
  const [one] = await library.add([new File([await canvas.convertToBlob()], 'a.png', { type: 'image/png' })])
  // The copies differ in id and date alone; of nine, id 9 has the latest date.
  await library.put(Array.from({ length: count }, (_, i) => ({ ...one!, id: `${i + 1}`, createDateSecond: i })))
  // The pattern itself goes, or it would count as one photo more.
  await library.remove([one!.id])
  openApp()
  picked = pickTessalyAssets({ maxAssets: 3 })
}

export const remove = (id: string) => library.remove([id])

export const result = async () => (await picked)?.map(({ id }) => id)
