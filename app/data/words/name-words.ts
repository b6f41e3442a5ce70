/** The readings of a text's characters, without tones; other characters stand for themselves. */
type ReadCharacters = (text: string) => string[]

let readCharacters: ReadCharacters = () => []

/** Only the thread that writes rows knows the readings: their table is too large for a page. */
export function setReadCharacters(read: ReadCharacters) {
  readCharacters = read
}

/** As it is typed in one go: nangua for 南瓜. */
export const readingOf = (name: string) => readCharacters(name.trim()).join('')

/** What finds a name: itself, its initials (srkl for 生日快乐) and each reading (sheng, ri, …). */
export function nameWords(name: string): string[] {
  const trimmed = name.trim()
  const readings = readCharacters(trimmed)
  const initials = readings.map(([first]) => first).join('')
  return [trimmed, initials, ...readings].filter((word) => word.trim() !== '')
}
