/*
 * Holds the wording shown beside a tag's numbers and turns it to and from JSON. A tag without such
 * a model gets the defaults as a whole.
 */
import { toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'

type Texts = Partial<
  Record<'initialValue' | 'targetValue' | 'positiveTemplate' | 'negativeTemplate' | 'achievedTemplate' | 'exceededTemplate', string>
>

/** The words for a tag's numbers; "{key}" stands for its name. */
export class GrowthDataModel {
  static readonly typeName = 'GrowthDataModel'
  readonly texts: Texts

  constructor(texts: Texts = defaults) {
    this.texts = texts
  }

  /**
   * Defaults don't fill single gaps here, since the constructor uses them only when no texts are
   * passed.
   */
  static fromJson(json: JsonMap) {
    return new GrowthDataModel(Object.fromEntries(keys.map((key) => [key, toText(json[key])])))
  }

  toJson(): JsonMap {
    return Object.fromEntries(keys.map((key) => [key, this.texts[key] ?? null]))
  }
}
registerType(GrowthDataModel)

const defaults: Required<Texts> = {
  initialValue: '初始{key}',
  targetValue: '目标{key}',
  positiveTemplate: '已增加',
  negativeTemplate: '已减少',
  achievedTemplate: '已达到目标',
  exceededTemplate: '已超越目标',
}

/**
 * Both JSON directions walk these keys, so a new text needs a default to be read or stored.
 */
const keys = Object.keys(defaults) as (keyof Texts)[]

export const growthTextsOf = (tag?: DbTags) => (tag?.findAttr(GrowthDataModel) ?? new GrowthDataModel()).texts
