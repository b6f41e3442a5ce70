/*
 * Holds the messages for dressing up and the catalogue they carry. One request fetches categories
 * with their items; another names a category, an item and a custom value to put on. The classes
 * are registered at the end, when this module is loaded.
 */
import { getColor, toCss } from '#app/base/colors.ts'
import { toModels, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { required } from '#app/data/user/required.ts'

/** Something that the user can put on. */
export class DressUpItem extends AttributeMixin(Object) {
  id = ''
  name = ''
  imageUrl = ''
  /**
   * Holds the JSON's `attribute` text under the name the mixin uses. The upload configuration that
   * `findAttr` looks for when an item is applied belongs to these attributes.
   */
  attributeMixin = ''

  static fromJson(json: JsonMap) {
    return Object.assign(new DressUpItem(), {
      id: required(json, 'id', toText),
      name: required(json, 'name', toText),
      imageUrl: toText(json.image_url) ?? '',
      attributeMixin: toText(json.attribute) ?? '',
    })
  }
}

export class CategoryItem {
  /** Says how the items are laid out. */
  id = ''
  name = ''
  color?: string
  items: DressUpItem[] = []

  /**
   * `id` and `name` are required, whereas a category without a colour is accepted, as `getColor`
   * has a fallback.
   */
  static fromJson(json: JsonMap) {
    return Object.assign(new CategoryItem(), {
      id: required(json, 'id', toText),
      name: required(json, 'name', toText),
      color: toText(json.color),
      items: toModels(json.items, DressUpItem.fromJson),
    })
  }

  /**
   * Gives a value ready for CSS. A colour that is missing or can't be read becomes the theme's
   * primary one.
   */
  getColor() {
    const color = getColor(this.color)
    return color === undefined ? 'var(--primary)' : toCss(color)
  }
}

/** Asks for all that there is to put on. */
export class ReqDressUp {
  static readonly typeName = 'ReqDressUp'
}

export class RespDressUp {
  static readonly typeName = 'RespDressUp'
  category: CategoryItem[] = []

  static fromJson({ category }: JsonMap) {
    return Object.assign(new RespDressUp(), { category: toModels(category, CategoryItem.fromJson) })
  }
}

/** The user puts something on; the answer is his card. */
export class ReqApplyDressUp {
  static readonly typeName = 'ReqApplyDressUp'
  private readonly data: JsonMap

  /**
   * Copies the two ids at once, so later changes to the category or item don't reach the request.
   * `customValue` is the address of the user's own picture, or empty for an item without one.
   */
  constructor(category: CategoryItem, item: DressUpItem, customValue: string) {
    this.data = { dress_up_category: category.id, dress_up_id: item.id, custom_value: customValue }
  }

  toJson() {
    return this.data
  }
}

for (const type of [ReqDressUp, RespDressUp, ReqApplyDressUp]) registerType(type)
