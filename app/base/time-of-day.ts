import { isJsonMap, toInteger } from './json.ts'
import { toPadLeft } from './numbers.ts'
import { dayOf, partsOf, type Day, type WallTime } from './time.ts'

/** Written to JSON as it is. */
export interface TimeOfDay {
  hour: number
  minute: number
}

export function getTimeOfDay(time: WallTime | Day): TimeOfDay {
  const { hour, minute } = partsOf(time)
  return { hour, minute }
}

/** The time's day at this hour and minute. */
export const atTimeOfDay = (time: WallTime | Day, timeOfDay: TimeOfDay): WallTime =>
  `${dayOf(time)} ${toHHMM(timeOfDay)}:00.000000`

export const toHHMM = ({ hour, minute }: TimeOfDay) => `${toPadLeft(hour)}:${toPadLeft(minute)}`

/** Reads "7:05" and {hour, minute}; a text that says no time is midnight. */
export function toTimeOfDay(value: unknown, defval?: TimeOfDay): TimeOfDay | undefined {
  if (typeof value === 'string') return readText(value)
  return (isJsonMap(value) && existing(toInteger(value.hour), toInteger(value.minute))) || defval
}

function readText(text: string): TimeOfDay {
  const [, hour, minute] = text.match(/^\s*(\d+)\s*:\s*(\d+)\s*$/) ?? []
  return existing(Number(hour), Number(minute)) ?? { hour: 0, minute: 0 }
}

const existing = (hour = -1, minute = -1): TimeOfDay | undefined =>
  hour >= 0 && hour < 24 && minute >= 0 && minute < 60 ? { hour, minute } : undefined
