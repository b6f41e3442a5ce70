import { getColor, toCss } from '#app/base/colors.ts'
import { realOrNull, toInteger, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** The family under which a font is loaded. It is the app's own word: what a server calls its fonts is no part of a style. */
export const fontFamilyOf = (code: string) => `font-${Array.from(code, (letter) => letter.codePointAt(0)!.toString(36)).join('-')}`

/** How the user wants a record's text to look; what is missing stays as usual. */
export class VoiceContextAttribute {
  static readonly typeName = 'VoiceContextAttribute'
  fontName?: string
  fontSize?: number
  /** 0 stands for the weight 100, 8 for 900. */
  fontWeight?: number
  /** Hexadecimal ARGB behind "0x". */
  color?: string
  backgroundColor?: string

  static of(values: Partial<VoiceContextAttribute>) {
    return Object.assign(new VoiceContextAttribute(), values)
  }

  static fromJson(json: JsonMap) {
    return VoiceContextAttribute.of({
      fontName: toText(json.font_name),
      fontSize: toReal(json.font_size),
      fontWeight: toInteger(json.font_weight),
      color: toText(json.color),
      backgroundColor: toText(json.background_color),
    })
  }

  toJson(): JsonMap {
    return {
      font_name: this.fontName ?? null,
      font_size: realOrNull(this.fontSize),
      font_weight: this.fontWeight ?? null,
      color: this.color ?? null,
      background_color: this.backgroundColor ?? null,
    }
  }

  /** Nothing of it differs from ordinary text. */
  isEmpty() {
    return !this.fontName && Object.entries(this).every(([field, value]) => field === 'fontName' || value === undefined)
  }

  /** CSS properties over those of ordinary record text. */
  toTextStyle() {
    const color = getColor(this.color)
    return {
      ...(this.fontName && { fontFamily: `${fontFamilyOf(this.fontName)}, var(--font)` }),
      ...(this.fontSize && { fontSize: `${this.fontSize}px` }),
      fontWeight: ((this.fontWeight ?? 3) + 1) * 100,
      ...(color !== undefined && { color: toCss(color) }),
    }
  }
}
registerType(VoiceContextAttribute)
