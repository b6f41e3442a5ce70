/** What somebody has written into a text, wherever in it. */
export function addedSince(before: string, now: string) {
  const [old, all] = [[...before], [...now]]
  const shorter = Math.min(old.length, all.length)
  let start = 0
  while (start < shorter && old[start] === all[start]) start++
  let end = 0
  while (end < shorter - start && old.at(-1 - end) === all.at(-1 - end)) end++
  return all.slice(start, all.length - end).join('')
}
