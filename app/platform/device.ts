import { clock } from '#app/base/clock.ts'
import { randomBelow } from '#app/base/random.ts'
import packageJson from '../../package.json' with { type: 'json' }
import { PhoneState } from './phone-state.ts'

export type Brightness = 'light' | 'dark'

const darkness = globalThis.matchMedia?.('(prefers-color-scheme: dark)')
const systemBrightness = (): Brightness => (darkness?.matches ? 'dark' : 'light')

/** What the phone's own setting asks for, whatever the app's theme is. */
export const brightness = new PhoneState<Brightness>('brightness', systemBrightness())
darkness?.addEventListener('change', () => brightness.set(systemBrightness()))

export const device = {
  platform: 'android',
  appVersion: packageJson.version,
  buildNumber: '1',
  timeZoneName: () => Temporal.Now.timeZoneId(),
  /** A time-based uuid, for what needs one once in an installation. */
  newUuid: timeUuid,
}

/** Version 7: 48 bits of milliseconds, then chance. */
function timeUuid() {
  const time = Math.floor(clock.now()).toString(16).padStart(12, '0')
  const variant = (8 + randomBelow(4)).toString(16)
  return `${time.slice(0, 8)}-${time.slice(8)}-7${hex(3)}-${variant}${hex(3)}-${hex(12)}`
}

const hex = (digits: number) => Array.from({ length: digits }, () => randomBelow(16).toString(16)).join('')
