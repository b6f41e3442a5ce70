import diff from 'fast-diff'

/** A line's text, once with its figures and once with the same letter for each. */
interface Looks {
  text: string
  shape: string
}

/** For each line the number of what became of it. Of all ways to pair them it is the one with the most likeness. */
export function findEdited(before: Looks[], after: Looks[]) {
  const most = [...before, 0].map(() => [...after, 0].map(() => 0))
  const surplus = before.length - after.length
  // In a long text that is all new each line would be compared with each.
  const isNear = (distance: number) => distance > Math.min(surplus, 0) - 20 && distance < Math.max(surplus, 0) + 20
  const likeness = before.map((line, row) => after.map((other, column) => (isNear(row - column) ? likenessOf(line, other) : 0)))
  for (let row = before.length - 1; row >= 0; row--)
    for (let column = after.length - 1; column >= 0; column--) {
      const both = likeness[row]![column]! + most[row + 1]![column + 1]!
      most[row]![column] = Math.max(both, most[row + 1]![column]!, most[row]![column + 1]!)
    }
  let column = 0
  return before.map((_, row) => {
    if (most[row]![column] === most[row + 1]![column]) return -1
    while (most[row]![column] === most[row]![column + 1]) column++
    return column++
  })
}

/**
 * A line in which only figures were corrected is still that line; among several it is the one with the same figures. A
 * line that was only begun is like all that have its letter: a longer one with the same likeness goes before it.
 */
function likenessOf(one: Looks, other: Looks) {
  const share = shareOf(one.shape, other.shape)
  return share > 2 / 3 ? share + shareOf(one.text, other.text) + Math.min(one.text.length, other.text.length) / 1e6 : 0
}

/** How much of the shorter one stands in the other, too, in the same order. */
function shareOf(one: string, other: string) {
  if (!haveWordsInCommon(one, other)) return 0
  const shared = diff(one, other).reduce((sum, [kind, { length }]) => (kind === diff.EQUAL ? sum + length : sum), 0)
  return (shared - 1) / (Math.min(one.length, other.length) - 1)
}

/** Comparing two long paragraphs letter by letter takes long. Where one was made of the other many words still stand together. */
function haveWordsInCommon(one: string, other: string) {
  const [shorter, longer] = one.length < other.length ? [one, other] : [other, one]
  if (shorter.length < 200) return true
  const words = shorter.match(/.{8}/gs)!
  return words.filter((some) => longer.includes(some)).length > words.length / 5
}
