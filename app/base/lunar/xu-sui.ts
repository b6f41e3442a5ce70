import { today, type Day, type WallTime } from '../time.ts'
import { solarToLunar, type Lunar } from './lunar.ts'

/** The traditional age: one at birth, one more from each lunar birthday of the years after it. */
export function calculateXuSui(birth: WallTime | Day) {
  const born = solarToLunar(birth)
  const now = solarToLunar(today())
  if (!born || !now || now.year <= born.year) return 1
  return now.year - born.year + Number(dayInYear(now) >= dayInYear(born))
}

const dayInYear = ({ month, day }: Lunar) => month * 100 + day
