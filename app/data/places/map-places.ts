/*
 * Converts channel messages, points, picked places and search suggestions between JSON and
 * immutable-field objects. Each class registers itself, so that a reader can be found by its name.
 * Reading runs every checked value through a small kind test that answers undefined for a wrong
 * kind, which `required` turns into a TypeError. The place and the suggestion nest a point, which
 * they read and write through the point's own methods.
 */
import { real, realOrNull, toList, toModel, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { LatLng } from '#app/data/file/lat-lng.ts'
import { required } from '#app/data/user/required.ts'

/** What the phone's map and the app tell each other. Nothing is repaired: a value of the wrong kind is an error. */
export class FLChannelType {
  static readonly typeName = 'FLChannelType'
  readonly key: string
  readonly method: string
  readonly result: unknown
  readonly arguments: unknown

  /**
   * An undefined result or argument becomes null here, so toJson keeps both keys; JSON text would
   * drop undefined ones.
   */
  constructor(key: string, method: string, { result = null, args = null }: { result?: unknown; args?: unknown } = {}) {
    this.key = key
    this.method = method
    this.result = result
    this.arguments = args
  }

  static fromJson(json: JsonMap) {
    // Renamed because strict code, which modules and classes are, allows no variable called
    // `arguments`.
    const { result, arguments: args } = json
    return new FLChannelType(required(json, 'key', asText), required(json, 'method', asText), { result, args })
  }

  toJson(): JsonMap {
    return { key: this.key, method: this.method, result: this.result, arguments: this.arguments }
  }
}
registerType(FLChannelType)

/**
 * A point that reads only real numbers: a latitude of "30.5" as text throws instead of being
 * converted.
 */
export class FLLocation extends LatLng {
  static readonly typeName = 'FLLocation'

  static fromJson(json: JsonMap) {
    return new FLLocation(required(json, 'latitude', asNumber), required(json, 'longitude', asNumber))
  }

  toJson(): JsonMap {
    return { latitude: real(this.latitude), longitude: real(this.longitude) }
  }
}
registerType(FLLocation)

/** A place that the user has picked on the map. */
export class FLMapViewLocation {
  static readonly typeName = 'FLMapViewLocation'
  readonly location: FLLocation
  /** Its street. */
  readonly thoroughfare: string
  readonly areasOfInterest: string[]

  constructor(location: FLLocation, thoroughfare = '', areasOfInterest: string[] = []) {
    this.location = location
    this.thoroughfare = thoroughfare
    this.areasOfInterest = areasOfInterest
  }

  static fromJson(json: JsonMap) {
    const { thoroughfare, areasOfInterest } = json
    // Each area is wrapped in an object of its own because `required` looks up a key; a single
    // wrong element, as in [7], fails the whole place.
    const areas = toList(areasOfInterest, (area) => required({ area }, 'area', asText))
    // A null or missing street becomes '' before the check, so only a value of another kind
    // throws. The location has no such default.
    return new FLMapViewLocation(
      required(json, 'location', asPoint),
      required({ thoroughfare: thoroughfare ?? '' }, 'thoroughfare', asText),
      areas,
    )
  }

  toJson(): JsonMap {
    const { location, thoroughfare, areasOfInterest } = this
    return { location: location.toJson(), thoroughfare, areasOfInterest }
  }
}
registerType(FLMapViewLocation)

/** One line of what the map's search finds. */
export class FLMapViewSearchSuggestion {
  static readonly typeName = 'FLMapViewSearchSuggestion'
  readonly title: string
  readonly subtitle: string
  readonly location?: FLLocation
  /** From the user, as the search gives it. */
  readonly distance?: number

  constructor(title: string, subtitle: string, location?: FLLocation, distance?: number) {
    this.title = title
    this.subtitle = subtitle
    this.location = location
    this.distance = distance
  }

  /**
   * Title and subtitle must be texts, though '' will do. A null distance counts as absent, whereas
   * "near" reaches `required` and throws.
   */
  static fromJson(json: JsonMap) {
    return new FLMapViewSearchSuggestion(
      required(json, 'title', asText),
      required(json, 'subtitle', asText),
      asPoint(json.location),
      (json.distance ?? undefined) === undefined ? undefined : required(json, 'distance', asNumber),
    )
  }

  toJson(): JsonMap {
    const { title, subtitle, location, distance } = this
    return {
      title,
      subtitle,
      location: location?.toJson() ?? null,
      distance: realOrNull(distance),
    }
  }
}
registerType(FLMapViewSearchSuggestion)

/**
 * These constants get their values after the classes above are registered. That works because they
 * are used only when a fromJson runs; reading a record while this module is still loading would
 * throw a ReferenceError.
 */
const asText = (value: unknown) => (typeof value === 'string' ? value : undefined)
const asNumber = (value: unknown) => (typeof value === 'number' ? value : undefined)
/**
 * fromJson is passed without its class, which works because it names FLLocation instead of using
 * `this`.
 */
const asPoint = (value: unknown) => toModel(value, FLLocation.fromJson)
