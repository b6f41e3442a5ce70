import type { Phone } from './phone.ts'

/** Who has ticked something in the day's list knows whether it still stands there. */
export interface Ticks {
  /** With the phone on which each was ticked. */
  made: Map<string, Phone>
  takenBack: Set<string>
}

/** Each phone shows all that somebody has ticked, and nothing that somebody has taken back. */
export async function judgeTicks(phones: Phone[], calendar: { uuid: number }, { made, takenBack }: Ticks): Promise<string[]> {
  const faults = phones.map(async ({ name, page }) => {
    const shown = new Set(await page!.ticksIn(calendar.uuid))
    const lost = [...made.keys()].filter((item) => !shown.has(item)).map((item) => `${item} is lost on ${name}`)
    return [...lost, ...[...takenBack.intersection(shown)].map((item) => `${item} is back on ${name}`)]
  })
  return (await Promise.all(faults)).flat()
}
