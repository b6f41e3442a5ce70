/*
 * Carries the question about a whole download and its answer between objects and their snake_case
 * wire names. The page fills the request with two versions, and the answer is rebuilt by fromJson.
 * Registering both at the end lets a message name lead to its class.
 */
import { toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** Asks whether this user's data must be downloaded as a whole. */
export class RequestCheckDataUpgrade {
  static readonly typeName = 'RequestCheckDataUpgrade'
  version: number
  clientVersion: string

  constructor(version = 0, clientVersion = '') {
    this.version = version
    this.clientVersion = clientVersion
  }

  toJson(): JsonMap {
    return { isar_db_version: this.version, calendar_id: 0, client_version: this.clientVersion }
  }
}

export class ResponseDataUpgrade {
  static readonly typeName = 'ResponseDataUpgrade'
  /** Empty when there is nothing to download. */
  url: string
  newVersion: number

  constructor(url = '', newVersion = 0) {
    this.url = url
    this.newVersion = newVersion
  }

  static fromJson({ url, new_version }: JsonMap) {
    // A url that reads as undefined takes the constructor's default '', which means no download;
    // new_version likewise becomes 0.
    return new ResponseDataUpgrade(toText(url), toInteger(new_version))
  }

  toJson(): JsonMap {
    return { url: this.url, new_version: this.newVersion }
  }
}

for (const type of [RequestCheckDataUpgrade, ResponseDataUpgrade]) registerType(type)
