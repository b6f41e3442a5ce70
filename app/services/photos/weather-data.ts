/*
 * Carries an icon and a temperature to and from JSON, and registers the type as soon as the module
 * is loaded.
 */
import { toReal, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

export class WeatherData {
  static readonly typeName = 'WeatherData'
  icon = ''
  /** In degrees Celsius. */
  temperature = 0

  static fromJson({ icon, temperature }: JsonMap) {
    // A missing field gets the default of a new instance.
    return Object.assign(new WeatherData(), { icon: toText(icon) ?? '', temperature: toReal(temperature) ?? 0 })
  }

  toJson(): JsonMap {
    return { icon: this.icon, temperature: this.temperature }
  }
}
registerType(WeatherData)
