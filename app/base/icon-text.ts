import { getColor, type Color } from './colors.ts'

/** What an icon text asks to be drawn. */
type IconText =
  | { kind: 'none' }
  | { kind: 'picture' | 'svg' | 'asset' | 'file'; source: string }
  | { kind: 'initials' | 'text'; text: string }
  | { kind: 'swatch'; color: Color | undefined }
  | { kind: 'glyph'; codePoint: number }

export function readIcon(text: string): IconText {
  if (text === '') return { kind: 'none' }
  if (/^http/.test(text)) return { kind: /\.svg/i.test(text) ? 'svg' : 'picture', source: text }
  // To know all emojis takes the browser so long that it shows: few texts are worth it.
  if (/^@\p{Emoji}/u.test(text) && /^@\p{RGI_Emoji}$/v.test(text)) return { kind: 'text', text: text.slice(1) }
  if (/^@../u.test(text)) return { kind: 'initials', text: [...text].slice(1, 3).join('') }
  if (text.startsWith('assets')) return { kind: 'asset', source: text }
  if (text.startsWith('#')) return { kind: 'swatch', color: getColor(text) }
  if (text.startsWith('~')) return { kind: 'file', source: text.slice(1) }
  if (text.startsWith('0x')) return glyph(text)
  if (/^\d+$/.test(text)) return glyph(text)
  return { kind: 'text', text }
}

function glyph(number: string): IconText {
  const codePoint = Number(number)
  return codePoint <= 0x10ffff ? { kind: 'glyph', codePoint } : { kind: 'none' }
}
