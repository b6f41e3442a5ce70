/*
 * Converts the extracted values of a record, with their text, theme, classification and icon, from
 * JSON and back. Each value goes through SharedValueModel.fromJson.
 */
import { toModels, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { DbMenstruationContextBase } from '../context-base.ts'
import { SharedValueModel } from './shared-value-model.ts'

/** The payload of a record that consists of extracted values. */
export class SharedValueContext extends DbMenstruationContextBase {
  static readonly typeName = 'SharedValueContext'
  sharedValue: SharedValueModel[] = []
  text?: string
  theme?: string
  classify?: string
  icon?: string

  static fromJson(json: JsonMap) {
    return Object.assign(new SharedValueContext(), {
      sharedValue: toModels(json.shared_value, SharedValueModel.fromJson),
      text: toText(json.text),
      theme: toText(json.theme),
      classify: toText(json.classify),
      icon: toText(json.icon),
    })
  }

  /**
   * The four optional texts are written as null when absent, so all five keys are there.
   */
  override toJson(): JsonMap {
    const { sharedValue, text, theme, classify, icon } = this
    return {
      shared_value: sharedValue,
      text: text ?? null,
      theme: theme ?? null,
      classify: classify ?? null,
      icon: icon ?? null,
    }
  }
}
// The second name lets payloads marked shared_quantity_context be read by this class as well.
registerType(SharedValueContext, ['shared_quantity_context'])
