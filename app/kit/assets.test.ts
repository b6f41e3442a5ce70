import { globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { assetAt, assets, type Asset } from './assets.ts'

const all = Object.values(assets).flatMap((group) => Object.values<Asset>(group))
const drawsInTextColor = (url: string) => readFileSync(`public${url}`, 'utf8').includes('currentColor')

test('every picture has its file, and icons are those that take the colour of the text', () => {
  const folders = 'public/assets/{duskleaf,images,svg}/**/*.svg'
  expect(all.map(({ url }) => `public${url}`).sort()).toEqual(globSync(folders).sort())
  expect(all.filter(({ url, isIcon }) => drawsInTextColor(url) !== isIcon)).toEqual([])
})

test('stored paths find their picture, whatever ending they have', () => {
  expect(assetAt('assets/duskleaf/vip_yeye.png')?.url).toBe('/assets/duskleaf/vip_yeye.svg')
  expect(assetAt('assets/svg/baby.svg')).toBe(assets.svg.baby)
  expect(assetAt('assets/svg/unknown.svg')).toBeUndefined()
})
