import { numberIn, toPlainNumber } from '#app/base/typed-numbers.ts'

/** What is typed, as far as it is a number; the rest is taken out of the field. */
export function typedNumber({ target }: Event, { isWhole }: { isWhole?: boolean } = {}) {
  const field = target as HTMLInputElement
  return (field.value = isWhole ? toPlainNumber(field.value).split('.')[0]! : numberIn(field.value))
}
