import { deepMerge, toMap, writeJson, type JsonMap } from '#app/base/json.ts'
import { joinValues } from '#app/store/merge.ts'
import { toPlain } from '#app/store/models.ts'

export interface Payload {
  toJson(): JsonMap
}

/** Makes a payload of all that a record holds. */
export type ReadPayload = (map: JsonMap) => Payload | undefined

const isSame = (one: unknown, other: unknown) => one === other || writeJson(one) === writeJson(other)

const jsonOf = (payload: Payload | undefined) => toMap(writeJson(toPlain(payload ?? {})))!

/** Takes over what others changed, but not where the payload itself was changed. */
export function follow(payload: object, before?: object, after?: object) {
  const fields = payload as JsonMap
  const earlier = (before ?? {}) as JsonMap
  for (const [name, value] of Object.entries(after ?? {})) {
    const own = fields[name]
    if (isSame(earlier[name], value)) continue
    if (isSame(own, earlier[name])) fields[name] = value
    else if (isPayload(own)) follow(own, earlier[name] as object, value as object)
    else fields[name] = joinValues({ known: [earlier[name]], ours: own, theirs: value })
  }
}

const isPayload = (value: unknown): value is Payload => typeof (value as Payload | null | undefined)?.toJson === 'function'

/** The map with the payload under its key, and wherever else its reader would look first. */
export function writeInto(map: JsonMap, key: string, payload: Payload, read: ReadPayload): JsonMap {
  const json = jsonOf(payload)
  const isFormValue = key in map && !toMap(map[key])
  if (isFormValue && isSame(jsonOf(read(map)), json)) return map
  const stored = toMap(map[key]) ?? {}
  const known = jsonOf(read({ [key]: stored }))
  const others = Object.entries(stored).filter(([name]) => name in json || !(name in known))
  const written = { ...map, [key]: deepMerge(Object.fromEntries(others), json) }
  const found = jsonOf(read(written))
  const elsewhere = Object.entries(json).filter(([name, value]) => name in map && !isSame(found[name], value))
  return { ...written, ...Object.fromEntries(elsewhere) }
}
