/** Finds objects by a key for as long as somebody else holds them. */
export class WeakValues<Key, Value extends object> {
  private readonly references = new Map<Key, WeakRef<Value>>()
  private readonly gone = new FinalizationRegistry<Key>((key) => {
    if (!this.get(key)) this.references.delete(key)
  })

  get(key: Key) {
    return this.references.get(key)?.deref()
  }

  set(key: Key, value: Value) {
    this.references.set(key, new WeakRef(value))
    this.gone.register(value, key)
  }

  delete(key: Key) {
    this.references.delete(key)
  }
}
