import { toInteger, type JsonMap } from './json.ts'

/** The least that a row from the server is: a subclass reads its further fields in `read`. */
export class BaseModel {
  id = 0

  static fromJson<T extends BaseModel>(this: new () => T, json: JsonMap) {
    const model = new this()
    model.read(json)
    return model
  }

  toJson(): JsonMap {
    return { id: this.id }
  }

  read(json: JsonMap) {
    this.id = toInteger(json.id) ?? 0
  }
}
