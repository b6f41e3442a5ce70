import { confirmDesktop } from '#app/features/login/index.ts'

/** Deals with the whole text of a code. `leave` closes the scanner; without it the next code is looked for. */
export type TakeCode = (text: string, leave: () => void) => Promise<unknown>

/** The app's own codes, by what stands before their first "-". */
export const scanKeys: Record<string, TakeCode> = { qr_login: confirmDesktop }
