/*
 * Describes the table of levels, both as the server sends it and as it is kept on the phone.
 * toJson writes the same keys that fromJson reads, so that a stored table can be read back; a new
 * field has to go into both.
 */
import { toList, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'

/** One step of the way up. */
export class UserLevel {
  level = 0
  name = ''
  /** From which on it is reached. */
  minPoints = 0
  benefits: string[] = []

  /**
   * What is missing becomes 0, an empty name or no benefits, so one incomplete level doesn't cost
   * the whole table.
   */
  static fromJson(json: JsonMap) {
    return Object.assign(new UserLevel(), {
      level: integerOf(json, 'level') ?? 0,
      name: toText(json.name) ?? '',
      minPoints: integerOf(json, 'min_points') ?? 0,
      benefits: toList(json.benefits, String),
    })
  }

  toJson(): JsonMap {
    return { level: this.level, name: this.name, min_points: this.minPoints, benefits: this.benefits }
  }
}

/** Asks for all levels. */
export class ReqLevelsList {
  static readonly typeName = 'ReqLevelsList'
  /**
   * The same in each request, whatever the phone already keeps.
   */
  readonly version = 0
}

/** The answer, which the phone keeps. */
export class RespLevelsList {
  static readonly typeName = 'RespLevelsList'
  levels: UserLevel[] = []
  version = 0

  static fromJson(json: JsonMap) {
    return Object.assign(new RespLevelsList(), {
      levels: toModels(json.levels, UserLevel.fromJson),
      version: required(json, 'version', () => integerOf(json, 'version')),
    })
  }

  toJson(): JsonMap {
    return { levels: this.levels.map((level) => level.toJson()), version: this.version }
  }
}

for (const type of [ReqLevelsList, RespLevelsList]) registerType(type)
