import { toFormat } from '#app/base/date-texts.ts'
import type { WallTime } from '#app/base/time.ts'

/** File systems take 255 bytes; the rest is for what stands behind the title. */
const longestTitle = 200

/** Titles are written by people, and name files on every kind of device. */
export function fileNameOf(title: string, time: WallTime) {
  return `${safe(title)}_叶叶手记_${toFormat(time, 'yyyyMMdd_HHmmss')}.pdf`
}

function safe(title: string) {
  const text = title.toWellFormed().replace(/[\\/:*?"<>|\p{Cc}\p{Bidi_Control}\u2028\u2029]/gu, ' ')
  return cut(text.replace(/\s+/g, ' ').replace(/^[. ]+/, '')).trimEnd()
}

/** Between letters, not within one. */
function cut(text: string) {
  let bytes = 0
  for (const { segment, index } of new Intl.Segmenter('zh').segment(text)) {
    bytes += new TextEncoder().encode(segment).length
    if (bytes > longestTitle) return text.slice(0, index)
  }
  return text
}
