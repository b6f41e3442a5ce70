import { toPadLeft } from './numbers.ts'

// Durations are milliseconds.

function unitsOf(duration: number) {
  const seconds = Math.trunc(duration / 1000)
  return { hours: Math.trunc(seconds / 3600), minutes: Math.trunc(seconds / 60), seconds }
}

export function toHHMMSS(duration: number) {
  const { hours, minutes, seconds } = unitsOf(duration)
  return [hours, minutes % 60, seconds % 60].map(toPadLeft).join(':')
}

/** Minutes and seconds up to two hours (90:00), the hours too from there. */
export function toMMSS(duration: number) {
  const { hours, minutes, seconds } = unitsOf(duration)
  return hours >= 2 ? toHHMMSS(duration) : [minutes, seconds % 60].map(toPadLeft).join(':')
}

/** 1小时30分钟, 5分钟, 40秒 */
export function toChineseHHMM(duration: number) {
  const { hours, minutes, seconds } = unitsOf(duration)
  if (hours > 0) return `${hours}小时${minutes % 60}分钟`
  return minutes > 0 ? `${minutes}分钟` : `${seconds}秒`
}
