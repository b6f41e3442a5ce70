import { stopwatch } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { location, type Position } from '#app/platform/location.ts'
import { permissions } from '#app/platform/permissions.ts'
import { detour } from '#app/services/photos/detour.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'

const freshFor = 300_000

let last: { position: Position; age: () => number } | undefined
let finding: Promise<Position | undefined> | undefined

/** Where the phone is: found at most every five minutes, once for all who ask; nothing when it can't be found. */
export async function determinePosition(timeLimit: number) {
  if (last && last.age() < freshFor) return last.position
  return (finding ??= find(timeLimit).finally(() => (finding = undefined)))
}

/** The last place, however old; the phone isn't asked. */
export const getLastLocation = () => last?.position

async function find(timeLimit: number) {
  try {
    if (!(await location.isOn()) || (await detour(() => permissions.request('location'))) !== 'granted') return undefined
    last = { position: await location.current(timeLimit), age: stopwatch() }
    return last.position
  } catch (error) {
    debugLog('The place was not found', { error, tag: 'location' })
    return undefined
  }
}

/** Notes where the record was written, as far as the phone knows it already. */
export function locate(record: DbMenstruation) {
  const position = userSettings.locationEnabled ? getLastLocation() : undefined
  if (position) record.setLocationForLatLng({ lat: position.latitude, lng: position.longitude })
}
