import { toMap, toReal } from './json.ts'

export interface Point {
  lat: number
  lng: number
}

/** "latitude,longitude", the text in which a place is stored; 0/0 on the wire means no place. */
export function toPoint(value: unknown): string | undefined {
  const { lat, lng } = toMap(value) ?? {}
  const point = { lat: toReal(lat) ?? 0, lng: toReal(lng) ?? 0 }
  return point.lat === 0 && point.lng === 0 ? undefined : `${point.lat},${point.lng}`
}

/** The wire form of such a text; one that names no place is 0/0. */
export function toPointMap(text: string | null | undefined): Point {
  const [lat, lng] = (text ?? '').split(',').map(toReal)
  return lat === undefined || lng === undefined ? { lat: 0, lng: 0 } : { lat, lng }
}
