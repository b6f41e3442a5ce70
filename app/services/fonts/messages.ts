import { toBoolean, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** Asks which fonts there are; an empty name stands for all. */
export class FontsRequest {
  static readonly typeName = 'FontsRequest'
  readonly fontName: string

  constructor(fontName = '') {
    this.fontName = fontName
  }
}
registerType(FontsRequest)

/** A font that users may write with. */
export class FontsItems {
  /** What records keep of it. */
  code = ''
  fontName = ''
  url = ''
  /** What it looks like, on a dark and on a light ground. */
  darkPng = ''
  lightPng = ''
  /** It is on this phone. */
  isDownload = false

  static fromJson(json: JsonMap) {
    const text = (key: string) => toText(json[key]) ?? ''
    return Object.assign(new FontsItems(), {
      code: text('code'),
      fontName: text('fontName'),
      url: text('url'),
      darkPng: text('darkPng'),
      lightPng: text('lightPng'),
      isDownload: toBoolean(json.isDownload) ?? false,
    })
  }

  getPreview(isDark: boolean) {
    return isDark ? this.darkPng : this.lightPng
  }
}

export class FontsResponse {
  static readonly typeName = 'FontsResponse'
  /** By their codes, in the order in which they are offered. */
  readonly fonts: Readonly<Record<string, FontsItems>>

  constructor(fonts: FontsResponse['fonts'] = {}) {
    this.fonts = fonts
  }

  static fromJson({ fonts }: JsonMap) {
    const items = Object.entries(toMap(fonts) ?? {}).flatMap(([code, item]) => {
      const json = toMap(item)
      return json ? [[code, FontsItems.fromJson(json)]] : []
    })
    return new FontsResponse(Object.fromEntries(items))
  }
}
registerType(FontsResponse)
