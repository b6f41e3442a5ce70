/** 32 bits, 0xAARRGGBB. */
export type Color = number

let themeColor: (name: string) => Color | undefined = () => undefined

/** The theme tells here what names like "primaryColor" mean at the moment. */
export function setThemeColors(lookUp: typeof themeColor) {
  themeColor = lookUp
}

/** Reads "#AARRGGBB", "#RRGGBB", "#RGB", the same behind "0x" or bare, and "~" with a theme colour's name. */
export function getColor(text: string | null | undefined): Color | undefined {
  if (text?.startsWith('~')) return themeColor(text.slice(1))
  const digits = text?.match(/^(?:#|0x)?([0-9a-f]+)$/i)?.[1] ?? ''
  if (digits.length === 8) return parseInt(digits, 16)
  if (digits.length === 6) return parseInt(`ff${digits}`, 16)
  if (digits.length === 3) return parseInt(`ff${digits.replace(/./g, '$&$&')}`, 16)
  return undefined
}

/** "#AARRGGBB", the form in which colours are stored; CSS wants `toCss`. */
export const toHex = (color: Color) => `#${hexDigits(color)}`

/** Of no colour nothing, so that another can be named: `toCss(tag.getColor()) ?? 'var(--text)'`. */
export function toCss(color: Color): string
export function toCss(color: Color | undefined): string | undefined
export function toCss(color: Color | undefined) {
  return color === undefined ? undefined : `#${hexDigits(color).slice(2)}${hexDigits(color).slice(0, 2)}`
}

const hexDigits = (color: Color) => color.toString(16).toUpperCase().padStart(8, '0')

export const toAlpha = (color: Color, opacity: number): Color =>
  (color % 2 ** 24) + Math.round(opacity * 255) * 2 ** 24

/** The colour that lies `factor` of the way from opaque white to this one. */
export const toVisualAlpha = (color: Color, factor: number): Color =>
  [24, 16, 8, 0].reduce((blended, shift) => {
    const channel = (color >>> shift) & 255
    return blended * 256 + Math.round(255 + (channel - 255) * factor)
  }, 0)

/** The pure colour at these degrees of the wheel, where red is 0 and green 120. */
export const colorOfHue = (degrees: number): Color =>
  [5, 3, 1].reduce((color, offset) => {
    const place = (offset + degrees / 60) % 6
    return color * 256 + Math.round(255 * (1 - Math.max(Math.min(place, 4 - place, 1), 0)))
  }, 255)

/** Whether dark writing reads better on it. */
export function isLight(color: Color) {
  const [red = 0, green = 0, blue = 0] = [16, 8, 0].map((shift) => {
    const channel = ((color >>> shift) & 255) / 255
    return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.5
}
