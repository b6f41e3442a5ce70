import { toReal } from './json.ts'

// Chinese keyboards write "１３。８" and "3，500".

const toNarrow = (text: string) => text.normalize('NFKC').replaceAll('。', '.').trim()

/**
 * What of a text may stay in a field for a number: "3." is on its way to 3.5, and a comma may yet separate thousands. More
 * digits than that no phone would read as they were typed.
 */
export const numberIn = (text: string) => toNarrow(text).match(/^[\d,]{0,15}(\.\d*)?/)![0]

/** The same as it is stored, "3500", "13.8" or "0.5": only before three digits a comma isn't the point. */
export function toPlainNumber(text: string) {
  const typed = numberIn(text)
  const joined = typed.startsWith('0') ? typed : typed.replaceAll(/,(?=\d{3}(?!\d))/g, '')
  const [plain] = joined.replace(',', '.').match(/^\d*(\.\d+)?/)!
  return plain.replace(/^0+(?=\d)/, '').replace(/^\./, '0.')
}

/** Nothing where no digit was typed. */
export const readTyped = (text: string) => toReal(toPlainNumber(text))

/** The digits of a phone number, a code or a count. */
export const digitsOf = (text: string) => toNarrow(text).replaceAll(/\D/g, '')
