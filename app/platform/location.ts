import { PhoneState } from './phone-state.ts'

export interface Position {
  latitude: number
  longitude: number
}

/** A position set here is where this device is; without one the browser finds it. */
const standIn = new PhoneState('location', { isOn: true, position: undefined as Position | undefined })

export const location = {
  standIn,

  /** Whether the phone's location service is switched on. */
  isOn: async () => standIn.value.isOn && 'geolocation' in navigator,

  /** One fix, as exact as the phone can, within so many milliseconds; else it fails. */
  current: async (timeLimit: number) => standIn.value.position ?? browserPosition(timeLimit),
}

const browserPosition = (timeout: number) =>
  new Promise<Position>((done, fail) => {
    const found = ({ coords: { latitude, longitude } }: GeolocationPosition) => done({ latitude, longitude })
    navigator.geolocation.getCurrentPosition(found, fail, { enableHighAccuracy: true, timeout })
  })
