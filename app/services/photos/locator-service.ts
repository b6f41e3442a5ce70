import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { LatLng } from '#app/data/file/lat-lng.ts'
import { location } from '#app/platform/location.ts'
import { permissions } from '#app/platform/permissions.ts'

const cacheAge = 300_000

/** Where the phone is. A fix is slow and costly: all who ask meanwhile share it, and it serves for five minutes. */
export class LocatorService {
  static readonly instance = new LocatorService()
  private last?: { place: LatLng; takenAt: number }
  private fix?: { place: Promise<LatLng | undefined>; timeLimit: number }

  /** Nothing when the place can't be had within so many milliseconds, or when the user doesn't allow it. */
  async determinePosition(timeLimit: number): Promise<LatLng | undefined> {
    if (this.last && clock.now() - this.last.takenAt < cacheAge) return this.last.place
    const fix = (this.fix ??= { place: this.locate(timeLimit), timeLimit })
    const place = await fix.place
    const isTooShort = !place && fix.timeLimit < timeLimit
    return isTooShort ? this.determinePosition(timeLimit) : place
  }

  /** The last fix, however old; the phone isn't asked. */
  getLastLocation() {
    return this.last?.place
  }

  private async locate(timeLimit: number) {
    try {
      if (!(await location.isOn()) || !(await isAllowed())) return undefined
      const { latitude, longitude } = await location.current(timeLimit)
      const place = new LatLng(latitude, longitude)
      this.last = { place, takenAt: clock.now() }
      return place
    } catch (error) {
      debugLog('The place is unknown', { error, tag: 'location' })
      return undefined
    } finally {
      this.fix = undefined
    }
  }
}

async function isAllowed() {
  const status = await permissions.status('location')
  return (status === 'denied' ? await permissions.request('location') : status) === 'granted'
}
