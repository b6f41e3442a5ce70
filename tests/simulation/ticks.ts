import type { Phone } from './phone.ts'

/** Each phone shows all that somebody has ticked. */
export async function judgeTicks(phones: Phone[], calendar: { uuid: number }, ticks: ReadonlySet<string>): Promise<string[]> {
  const faults = phones.map(async ({ name, page }) => {
    const lost = ticks.difference(new Set(await page!.ticksIn(calendar.uuid)))
    return [...lost].map((item) => `${item} is lost on ${name}`)
  })
  return (await Promise.all(faults)).flat()
}
