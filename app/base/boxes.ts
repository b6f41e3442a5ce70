import { isJsonMap, toReal } from './json.ts'

type Four = [number, number, number, number]

export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

/** Distances from the four sides: one number for all, a list of four, or a map with "ltrb" or "ltwh". */
export function toInsets(value: unknown): Box | undefined {
  if (typeof value === 'number') return box([value, value, value, value])
  const map = isJsonMap(value) ? value : {}
  const sides = four(value) ?? four(map.ltrb) ?? four(map.ltwh)
  return sides && box(sides)
}

/** A map with "ltrb" (the four edges) or "ltwh" (a corner, width and height). */
export function toRectangle(value: unknown): Box | undefined {
  const map = isJsonMap(value) ? value : {}
  const edges = four(map.ltrb) ?? withEdges(four(map.ltwh))
  return edges && box(edges)
}

const box = ([left, top, right, bottom]: Four): Box => ({ left, top, right, bottom })

const withEdges = (size: Four | undefined): Four | undefined =>
  size && [size[0], size[1], size[0] + size[2], size[1] + size[3]]

const four = (value: unknown) =>
  Array.isArray(value) && value.length === 4 ? (value.map((side) => toReal(side) ?? 0) as Four) : undefined
