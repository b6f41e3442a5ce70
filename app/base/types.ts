/** A class whose name travels or is stored; a build would shorten the class's own name. */
export interface NamedType<T = object> {
  readonly typeName: string
  fromJson?(json: Record<string, unknown>): T
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  new (...args: any[]): T
}

const types = new Map<string, NamedType>()

export function registerType<T extends NamedType>(type: T): T {
  const known = types.get(type.typeName)
  if (known && known !== type) throw new Error(`Two types are named ${type.typeName}`)
  types.set(type.typeName, type)
  return type
}

export const typeNamed = (name: string): NamedType | undefined => types.get(name)

export const typeNameOf = (value: object): string | undefined =>
  (value.constructor as Partial<NamedType>).typeName
