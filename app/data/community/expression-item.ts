import { toInteger, toText, type JsonMap } from '#app/base/json.ts'

/** How many have answered a post with an emoji. */
export class ExpressionItem {
  emoji?: string
  num?: number

  static fromJson({ emoji, num }: JsonMap) {
    return Object.assign(new ExpressionItem(), { emoji: toText(emoji), num: toInteger(num) })
  }

  toJson(): JsonMap {
    return { emoji: this.emoji ?? null, num: this.num ?? null }
  }
}
