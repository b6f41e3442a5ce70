import { encode } from 'uqr'

/**
 * The dark squares of the code, each as wide as 1, as the path of an SVG or of a canvas (`new Path2D(path)`).
 * `size` is the width of the whole with the light edge that scanners need.
 */
export function qrCode(text: string) {
  const { data, size } = encode(text, { ecc: 'M', border: 4 })
  const squares = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
  return { path: squares.join(''), size }
}
