/*
 * Makes a library's worth of sample assets from a few pictures. Each scene is drawn in two lights,
 * turned into a JPEG and imported once; the assets are then copies that keep the picture's key,
 * and so share its files, but have their own id, title and time. Times count back from the clock.
 */
import { clock } from '#app/base/clock.ts'
import { importFiles } from './photo-import.ts'
import type { StoredAsset } from './photo-stand-in.ts'
import { draw, lights, scenes } from './sample-scenes.ts'

/** How many photos were taken so many days ago. */
const occasions = [
  [0, 4], [0, 1], [1, 6], [1, 2], [3, 3], [5, 9], [8, 1], [12, 5], [17, 2], [24, 7], [33, 4], [45, 1], [60, 12],
  [80, 3], [105, 5], [130, 2], [160, 8], [200, 4], [245, 1], [300, 6], [365, 5], [420, 3], [520, 7], [730, 4],
] as const
const screenshots = [0, 1, 4, 4, 9, 30, 75]

const screen = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 18">
<path fill="#f4f1ee" d="M0 0h9v18H0z"/><path fill="#7fa98f" d="M0 0h9v3H0z"/>
<path fill="#fff" d="M.6 4h5.6v2H.6zM.6 7h4.2v1.2H.6zM.6 12.6h6.4v3H.6z"/><path fill="#cfe5d5" d="M3.4 9.4h5v2.2h-5z"/></svg>`

/** What a family's phone may hold: the pictures repeat, but hardly within one occasion. */
export async function samplePhotos(): Promise<StoredAsset[]> {
  const pictures = await Array.fromAsync(importFiles(await Promise.all(Object.keys(scenes).flatMap(picturesOf))))
  const [shot] = await Array.fromAsync(importFiles([await toFile(screen, 'screen', 1080, 2160)]))
  const photos = occasions.flatMap(([daysAgo, count], occasion) =>
    Array.from({ length: count }, (_, i) => {
      // 16 scenes in two lights make 32 pictures. As 3 and 32 share no factor, a picture returns
      // only after 32 photos; occasion 2 starts with 10, 13, 16.
      const picture = pictures[(occasion * 5 + i * 3) % pictures.length]!
      return taken(picture, `IMG_${occasion}_${i}.JPG`, daysAgo, (occasion % 4) * 190 + i * 4)
    }),
  )
  return [...photos, ...screenshots.map((daysAgo, i) => taken(shot!, `Screenshot_${i}.JPG`, daysAgo, 50 + i * 7))]
}

function taken(picture: StoredAsset, title: string, daysAgo: number, minutes: number): StoredAsset {
  // The five extra minutes keep even the newest photo in the past: 0 days and 0 minutes give 300
  // seconds ago.
  const createDateSecond = Math.floor(clock.now() / 1000) - daysAgo * 86_400 - (minutes + 5) * 60
  return { ...picture, id: title, title, createDateSecond, modifiedDateSecond: createDateSecond }
}

const picturesOf = (scene: string) => [
  toFile(draw(scene, lights.morning!), `${scene}-morning`, 1080, 810),
  toFile(draw(scene, lights.evening!), `${scene}-evening`, 810, 1080),
]

async function toFile(drawing: string, name: string, width: number, height: number) {
  // Slice fills the whole canvas and cuts what sticks out: at 1080 by 810 the square grows to 1080
  // and loses 135 above and below.
  const filling = `<svg width="${width}" height="${height}" preserveAspectRatio="xMidYMid slice"`
  const url = URL.createObjectURL(new Blob([drawing.replace('<svg', filling)], { type: 'image/svg+xml' }))
  const image = Object.assign(new Image(), { src: url })
  // The picture must be decoded before it is drawn and its address revoked.
  await image.decode()
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')!.drawImage(image, 0, 0)
  URL.revokeObjectURL(url)
  return new File([await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 })], `${name}.jpg`, { type: 'image/jpeg' })
}
