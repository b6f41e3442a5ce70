import { real, writeJson } from '#app/base/json.ts'

/** A place in degrees. */
export class LatLng {
  readonly latitude: number
  readonly longitude: number

  constructor(latitude: number, longitude: number) {
    this.latitude = latitude
    this.longitude = longitude
  }

  /** The text in which records keep their place: "30.0,120.25". */
  toString() {
    return `${writeJson(real(this.latitude))},${writeJson(real(this.longitude))}`
  }
}
