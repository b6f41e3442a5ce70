/** Round numbers from 0 to the first one that isn't lower: 21 has 0, 5, 10, 15, 20 and 25. */
export function levelsUpTo(highest: number) {
  const magnitude = 10 ** Math.floor(Math.log10(highest || 1))
  const step = [0.2, 0.5, 1, 2].map((part) => part * magnitude).find((step) => highest <= step * 6)!
  return Array.from({ length: Math.ceil(highest / step) + 1 }, (_, index) => index * step)
}
