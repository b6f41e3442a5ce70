import type { Day } from '#app/base/time.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'

interface Talk {
  step: number
  name: string
  gender: number
  birthday?: Day
}

const key = 'welcomeTalk'

/** How far the user had come when the app was closed. */
export const unfinishedTalk = () => cacheNow<Talk | null>(key)

export const keepTalk = (talk: Talk | null) => cacheSet(key, talk)
