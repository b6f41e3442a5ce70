import { toMap, toReal } from './json.ts'

export interface Point {
  lat: number
  lng: number
}

/** "latitude,longitude", the text in which a place is stored. */
export function toPoint(value: unknown): string | undefined {
  const map = toMap(value)
  return map && `${toReal(map.lat) ?? 0},${toReal(map.lng) ?? 0}`
}

/** 0/0 on the wire means no place. */
export function toPointMap(text: string | null | undefined): Point {
  const [lat, lng] = (text ?? '').split(',').map(toReal)
  return lat === undefined || lng === undefined ? { lat: 0, lng: 0 } : { lat, lng }
}
