/** Of what isn't stored yet of a memo, or of a calendar's next one. */
export function draftNames(calendar: { uuid: number }, note?: { uuid: number }) {
  const name = note ? `${note.uuid}` : `new ${calendar.uuid}`
  return { words: `note ${name}`, files: `note files ${name}` }
}
