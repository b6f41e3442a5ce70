import { toBoolean, type JsonMap } from './json.ts'
import { registerType } from './types.ts'

/**
 * Work that one thread hands to another: it travels as its JSON, is rebuilt there by its `typeName`, and runs.
 * A subclass is made without arguments; it writes its fields in `toJson` and reads them in `read`.
 */
export class BaseThreadStaticMethod {
  static readonly typeName: string = 'BaseThreadStaticMethod'

  /** The worker that runs the task gets the database with it. */
  isInitDatabase = false

  static fromJson<T extends BaseThreadStaticMethod>(this: new () => T, json: JsonMap) {
    const task = new this()
    task.read(json)
    return task
  }

  toJson(): JsonMap {
    return { isInitDatabase: this.isInitDatabase }
  }

  read(json: JsonMap) {
    this.isInitDatabase = toBoolean(json.isInitDatabase) ?? false
  }

  /** The answer travels back as JSON too. */
  async run(): Promise<unknown> {
    return undefined
  }
}

registerType(BaseThreadStaticMethod)
