import { parseJson, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { clamp } from '#app/base/numbers.ts'
import { registerType } from '#app/base/types.ts'

/** How far a user has come, and what he has saved. */
export class MembershipCard {
  static readonly typeName = 'MembershipCard'
  /** The title that others see. */
  name = ''
  level = 0
  levelName = ''
  currentPoints = 0
  nextLevelPoints = 0
  /** Only the user's own card says it. */
  quenletCoins = 0

  static fromJson(json: JsonMap) {
    return Object.assign(new MembershipCard(), {
      name: toText(json.name) ?? '',
      level: whole(json.level),
      levelName: toText(json.level_name) ?? '',
      currentPoints: whole(json.current_points),
      nextLevelPoints: whole(json.next_level_points),
      quenletCoins: whole(json.quenlet_coins),
    })
  }

  toJson(): JsonMap {
    return {
      name: this.name,
      level: this.level,
      level_name: this.levelName,
      current_points: this.currentPoints,
      next_level_points: this.nextLevelPoints,
      quenlet_coins: this.quenletCoins,
    }
  }

  /** Everybody begins with the first level. */
  get shownLevel() {
    return Math.max(this.level, 1)
  }

  /** The part of the way to the next level, from 0 to 1. */
  getExpProgress() {
    if (!this.nextLevelPoints) return this.currentPoints ? 1 : 0
    return clamp(this.currentPoints / this.nextLevelPoints, 0, 1)
  }
}
registerType(MembershipCard)

const whole = (value: unknown) => Math.trunc(toReal(value) ?? 0)

/** Of users whose card hasn't come yet. */
export const membershipCardDefault = Object.assign(new MembershipCard(), { name: '叶事不懂', levelName: ' 小星豆' })

/** A user's card, read from the stored text when first asked for, and anew when that changes. */
export class StoredCard {
  private text?: string
  private card = membershipCardDefault

  of(text: string | undefined) {
    if (text !== this.text) {
      this.text = text
      this.card = readCard(text)
    }
    return this.card
  }
}

function readCard(text: string | undefined) {
  if (!text || text === 'null') return membershipCardDefault
  try {
    return MembershipCard.fromJson(parseJson(text) as JsonMap)
  } catch (error) {
    debugLog(`membershipCardString解析失败: ${text}`, { error, tag: 'DbUser' })
    return membershipCardDefault
  }
}
