/*
 * Collects what a request tells the server about the app and the user's time zone. The platform,
 * version and zone name come from the shared `UserSession`, the moment from the app's clock and
 * the zone itself from the system.
 */
import { clock } from '#app/base/clock.ts'
import { appPackage } from '#app/base/environment.ts'
import { toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { contexts, headers } from '#protocol/names.ts'
import { UserSession } from '../session/user-session.ts'

const text = (value: string) => toBase64url(toUtf8(value))

export function requestHeaders(context: keyof typeof contexts): Record<string, string> {
  const { platform, xAppTimezoneName } = UserSession.instance
  // The `Math.floor` is needed because `fromEpochMilliseconds` throws a RangeError for a fraction
  // of a millisecond.
  const time = Temporal.Instant.fromEpochMilliseconds(Math.floor(clock.now())).toZonedDateTimeISO(
    Temporal.Now.timeZoneId(),
  )
  // The offset goes out in whole seconds: at UTC+8, 28_800 before encoding.
  return {
    ...appHeaders(),
    [headers.contentEncoding]: 'gzip',
    [headers.context]: contexts[context],
    [headers.platform]: platform,
    [headers.timezone]: text(abbreviationAt(time)),
    [headers.timezoneName]: xAppTimezoneName,
    [headers.timezoneOffset]: text(String(Math.trunc(time.offsetNanoseconds / 1e9))),
  }
}

export const appHeaders = () => ({
  [headers.package]: appPackage,
  [headers.version]: UserSession.instance.appVersion,
})

/**
 * Depends on the moment, since summer and winter time have different abbreviations.
 */
const abbreviationAt = ({ epochMilliseconds }: Temporal.ZonedDateTime) =>
  new Intl.DateTimeFormat('en', { timeZoneName: 'short' })
    .formatToParts(epochMilliseconds)
    .find(({ type }) => type === 'timeZoneName')!.value
