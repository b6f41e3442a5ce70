import { Row } from '#app/store/row.ts'

const associated = new WeakMap<object, Map<unknown, unknown>>()

/** Gives each record a map of things that belong to it in memory; it is never stored or sent. */
export abstract class MixinAssociated extends Row {
  get associated(): Map<unknown, unknown> {
    const known = associated.get(this)
    if (known) return known
    const created = new Map()
    associated.set(this, created)
    return created
  }

  getAssociated<T>(key: unknown): T | undefined {
    return this.associated.get(key) as T | undefined
  }
}
