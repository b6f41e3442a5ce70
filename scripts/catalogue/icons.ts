import { readFileSync } from 'node:fs'
import type { RecordType } from './record-type.ts'

const listing = new URL('../../node_modules/material-icons/css/_codepoints.scss', import.meta.url)
const codePoints = new Map(
  [...readFileSync(listing, 'utf8').matchAll(/"(\w+)": (\w+)/g)].map(([, name, code]) => [
    name,
    parseInt(code!, 16),
  ]),
)

export function codePointOf(name: string) {
  const code = codePoints.get(name)
  if (!code) throw new Error(`The icon font has no "${name}"`)
  return code
}

/** The app's own pictures go by their path, the others by their place in the icon font. */
export const iconText = (icon: RecordType['icon']) =>
  icon.startsWith('assets/') ? icon : String(codePointOf(icon))
