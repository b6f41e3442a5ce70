/** The digits in the field as far as they are a number: "3." is on its way to 3.5. The rest is taken out of it. */
export function typedNumber({ target }: Event, { isWhole }: { isWhole?: boolean } = {}) {
  const field = target as HTMLInputElement
  return (field.value = field.value.match(isWhole ? /^\d*/ : /^\d*\.?\d*/)![0])
}
