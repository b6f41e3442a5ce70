import { confirmDesktop } from '#app/features/login/index.ts'

/** Deals with the whole text of a code. `leave` closes the scanner; without it the next code is looked for. */
export type TakeCode = (text: string, leave: () => void) => Promise<unknown>

/** The app's own codes, by what stands before their "-". */
const scanKeys = new Map<string, TakeCode>([['qr_login', confirmDesktop]])

export function takerOf(text: string) {
  const [key, ...rest] = text.split('-')
  return rest.length === 1 ? scanKeys.get(key!) : undefined
}
