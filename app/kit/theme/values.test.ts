import { globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Black and nothing are no colours: masks and fades are made of them. */
const ownValue = /(?:font-size|border-radius): [\d. ]*px|: [^;]*#(?!0{3,4}\b)[\da-f]{3,8}\b/

test('colours, type sizes and radii come from the theme', () => {
  const lines = globSync('app/**/*.vue').flatMap((file) =>
    readFileSync(file, 'utf8').replace(/^.*<style/s, '').split('\n').map((line) => `${file}: ${line.trim()}`),
  )
  expect(lines.filter((line) => ownValue.test(line))).toEqual([])
})
