import { toBoolean, toInteger, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** How the analysis of a record goes on; its card types the text out. */
export class EventReceiveProgress {
  static readonly typeName = 'EventReceiveProgress'
  /** The record's, whatever its wire name says. */
  uuid = 0
  progress = 0
  text = ''
  isError = false
  error = ''
  isCompleted = false

  static of(values: Partial<EventReceiveProgress>) {
    return Object.assign(new EventReceiveProgress(), values)
  }

  static fromJson(json: JsonMap) {
    return EventReceiveProgress.of({
      uuid: toInteger(json.calendar_uuid) ?? 0,
      progress: toReal(json.progress) ?? 0,
      text: toText(json.text) ?? '',
      isError: toBoolean(json.is_error) ?? false,
      error: toText(json.error) ?? '',
      isCompleted: toBoolean(json.is_completed) ?? false,
    })
  }

  toJson(): JsonMap {
    const { uuid, progress, text, isError, error, isCompleted } = this
    return { calendar_uuid: uuid, progress, text, is_error: isError, error, is_completed: isCompleted }
  }
}
registerType(EventReceiveProgress)
