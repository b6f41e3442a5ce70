import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toList, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** The kind of page that shows a topic. */
export const ThemesTemplate = {
  diary: 'diary',
  gallery: 'gallery',
  accounting: 'accounting',
  tags: 'tags',
  countDown: 'countDown',
  itemStore: 'itemStore',
  digiGraph: 'digiGraph',
} as const
export type ThemesTemplate = EnumOf<typeof ThemesTemplate>

/** What makes a tag a page of the notes home. */
export class TagTopic {
  static readonly typeName = 'TagTopic'
  /** The names of the tags by which the page is narrowed down, in their order. */
  keywords: string[] = []
  template: ThemesTemplate = ThemesTemplate.tags

  static fromJson(json: JsonMap) {
    return Object.assign(new TagTopic(), {
      keywords: toList(json.keywords, String),
      template: toEnum(json.template, ThemesTemplate) ?? ThemesTemplate.tags,
    })
  }

  toJson(): JsonMap {
    return { keywords: this.keywords, template: this.template }
  }

  addKeyword(keywords: readonly string[]) {
    this.keywords = [...new Set([...this.keywords, ...keywords])]
  }
}
registerType(TagTopic)
