const second = 1000
const units = [
  ['年', 365 * 86400],
  ['月', 30 * 86400],
  ['日', 86400],
  ['小时', 3600],
  ['分钟', 60],
  ['秒', 1],
] as const

const pattern = /(\d+)y(\d+)m(\d+)d(\d+)h(\d+)min(\d+)s/

/** Milliseconds of a text such as "0y0m0d1h30min0s"; years have 365 days here and months 30. */
export function parseDurationString(text: string): number | undefined {
  const counts = text.match(pattern)?.slice(1)
  return counts?.reduce((sum, count, index) => sum + Number(count) * units[index]![1] * second, 0)
}

/** 5400 seconds as ["1", "小时", "30", "分钟"]. */
export function viewDisplayString(duration: number): string[] {
  let rest = Math.trunc(duration / second)
  return units.flatMap(([name, size]) => {
    const count = Math.trunc(rest / size)
    rest -= count * size
    return count > 0 ? [String(count), name] : []
  })
}
