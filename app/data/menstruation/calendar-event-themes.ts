/*
 * Wraps a list of strings so that it can travel as a typed JSON object, once under `themes` and
 * once under `classof`. The constructors keep the array they are given, so a later change to it
 * shows in the wrapper, too.
 */
import { toList, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** The names of a record's themes, as the server and other features read them. */
export class CalendarEventThemes {
  static readonly typeName = 'CalendarEventThemes'
  themes: string[]

  constructor(themes: string[] = []) {
    this.themes = themes
  }

  static fromJson(json: JsonMap) {
    return new CalendarEventThemes(toList(json.themes, String))
  }

  toJson(): JsonMap {
    return { themes: this.themes }
  }
}
registerType(CalendarEventThemes)

/**
 * Not interchangeable with CalendarEventThemes, as each reads only its own key.
 */
export class CalendarEventClassof {
  static readonly typeName = 'CalendarEventClassof'
  classof: string[]

  constructor(classof: string[] = []) {
    this.classof = classof
  }

  static fromJson(json: JsonMap) {
    return new CalendarEventClassof(toList(json.classof, String))
  }

  toJson(): JsonMap {
    return { classof: this.classof }
  }
}
registerType(CalendarEventClassof)
