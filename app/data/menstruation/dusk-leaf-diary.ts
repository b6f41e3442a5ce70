/*
 * Reads a diary page from JSON and writes it back under the same three field names, so that a
 * record can hold it as a payload.
 */
import { toList, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** A diary page: a rich-text document as JSON text, with its stickers and music. */
export class DuskLeafDiaryOpenaiResult {
  static readonly typeName = 'DuskLeafDiaryOpenaiResult'
  diary = ''
  stickers: string[] = []
  music: string[] = []

  static fromJson(json: JsonMap) {
    // `findContext` passes the whole record, where the page lies under its class's name;
    // `getContext` passes the page itself.
    const fields = toMap(json.DuskLeafDiaryOpenaiResult) ?? json
    return Object.assign(new DuskLeafDiaryOpenaiResult(), {
      diary: toText(fields.diary) ?? '',
      stickers: toList(fields.stickers, String),
      music: toList(fields.music, String),
    })
  }

  toJson(): JsonMap {
    return { diary: this.diary, stickers: this.stickers, music: this.music }
  }
}
registerType(DuskLeafDiaryOpenaiResult, ['dusk_leaf_diary'])
