// Which features import which, to refuse circles: of two that need each other neither can be understood or changed alone.
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

export const isTest = (path) => /\.test\.ts$|[\\/]testing[\\/]/.test(path)

const folder = join(import.meta.dirname, '../../app/features')
let known

function importsOfFeatures() {
  const imports = new Map()
  for (const path of globSync('*/**/*.{ts,vue}', { cwd: folder })) {
    const [feature] = path.split(/[\\/]/)
    if (!imports.has(feature)) imports.set(feature, new Set())
    if (isTest(path)) continue
    for (const [, other] of readFileSync(join(folder, path), 'utf8').matchAll(/#app\/features\/([\w-]+)\//g))
      if (other !== feature) imports.get(feature).add(other)
  }
  return imports
}

/** The features through which the first one needs the last one; nothing if it doesn't. */
export function wayBetween(first, last, seen = new Set()) {
  known ??= importsOfFeatures()
  if (first === last) return [last]
  seen.add(first)
  for (const next of known.get(first) ?? []) {
    const way = seen.has(next) ? undefined : wayBetween(next, last, seen)
    if (way) return [first, ...way]
  }
}
