/** The same seed tells the same story. */
export class Chance {
  private state: number

  constructor(seed: number) {
    this.state = seed
  }

  /** 0 ≤ x < 1 */
  next() {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  /** Whole numbers, both ends included. */
  between(from: number, to: number) {
    return from + Math.floor(this.next() * (to - from + 1))
  }

  is(share: number) {
    return this.next() < share
  }

  pick<T>(list: readonly T[]): T {
    return list[this.between(0, list.length - 1)]!
  }

  /** Chooses by the shares that stand before the choices. */
  weigh<T>(choices: readonly (readonly [share: number, choice: T])[]): T {
    let left = this.next() * choices.reduce((sum, [share]) => sum + share, 0)
    return (choices.find(([share]) => (left -= share) < 0) ?? choices.at(-1)!)[1]
  }

  /** Some of the numbers below the limit, none twice. */
  some(count: number, limit: number): number[] {
    const numbers = Array.from({ length: limit }, (_, index) => ({ index, order: this.next() }))
    return numbers
      .sort((a, b) => a.order - b.order)
      .slice(0, count)
      .map(({ index }) => index)
  }
}
