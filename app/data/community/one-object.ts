import { getUserId } from '#app/base/login.ts'
import { WeakValues } from '#app/base/weak-values.ts'

/**
 * Posts and comments arrive again and again, in pages, replies and pushes. Each has one object, which takes over
 * what comes, so that whoever shows it shows the newest version.
 */
export class OneObject<T extends { id: number }> {
  private readonly known = new WeakValues<string, T>()

  /** The object that stands for this one: the known one, or itself from now on. */
  of(arrived: T): T {
    const known = this.withId(arrived.id)
    if (!known && arrived.id) this.known.set(keyOf(arrived.id), arrived)
    return known ?? arrived
  }

  /** Nothing while nobody shows it. */
  withId(id: number) {
    return this.known.get(keyOf(id))
  }
}

const keyOf = (id: number) => `${getUserId()} ${id}`
