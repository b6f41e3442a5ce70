const words = new Intl.Segmenter('zh', { granularity: 'word' })

/**
 * The suggestion for a text in which somebody went on writing: more words stay behind it; a correction takes the place
 * of the word that it corrects, unless the suggestion has changed that, too.
 */
export function carryOver(before: string, now: string, suggestion: string) {
  const [old, all] = [before, now].map((text) => Array.from(words.segment(text), ({ segment }) => segment)) as [string[], string[]]
  const shorter = Math.min(old.length, all.length)
  let start = 0
  while (start < shorter && old[start] === all[start]) start++
  let end = 0
  while (end < shorter - start && old.at(-1 - end) === all.at(-1 - end)) end++
  const [gone, added] = [old, all].map((text) => text.slice(start, text.length - end).join('')) as [string, string]
  const isInside = gone !== '' || (start > 0 && end > 0)
  if (!isInside || added.length > 2 * Math.max(gone.length, 1)) return suggestion + added
  const isThere = gone && suggestion.split(gone).length === 2 && !suggestion.includes(added)
  return isThere ? suggestion.replace(gone, () => added) : suggestion
}
