import { isJsonMap, type JsonMap, type Reader } from './json.ts'

/** A class whose name travels or is stored; a build would shorten the class's own name. */
export interface NamedType<T = object> {
  readonly typeName: string
  fromJson?(json: JsonMap): T
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  new (...args: any[]): T
}

const types = new Map<string, NamedType>()
const aliases = new Map<string, NamedType>()

/** The aliases are further names under which the type's JSON arrives; nothing is ever sent under them. */
export function registerType<T extends NamedType>(type: T, alsoReadAs: string[] = []): T {
  const known = types.get(type.typeName)
  const isReloaded = Boolean(import.meta.hot)
  if (known && known !== type && !isReloaded) throw new Error(`Two types are named ${type.typeName}`)
  types.set(type.typeName, type)
  for (const alias of alsoReadAs) aliases.set(alias, type)
  return type
}

export const typeNamed = (name: string): NamedType | undefined => types.get(name)

/** The name under which the value's class is registered. */
export function typeNameOf(value: object): string | undefined {
  const type = value.constructor as Partial<NamedType>
  return type.typeName !== undefined && types.get(type.typeName) === type ? type.typeName : undefined
}

/** What reads the JSON that comes under this name, alias or not. */
export function readerNamed(name: string): Reader<object> | undefined {
  const type = types.get(name) ?? aliases.get(name)
  return type?.fromJson && ((json) => type.fromJson!(json))
}

/** The object of this type that a map holds under its name or another key, or else in the map itself. */
export function find<T>(json: JsonMap, type: NamedType<T>, { key = type.typeName, isRootRead = false } = {}) {
  const value = json[key] ?? (isRootRead ? json : undefined)
  return isJsonMap(value) ? type.fromJson?.(value) : undefined
}
