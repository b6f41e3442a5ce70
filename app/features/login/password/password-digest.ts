import { toUtf8 } from '#protocol/bytes.ts'

/** All that leaves the phone of a password. */
export const digestOf = async (password: string) =>
  new Uint8Array(await crypto.subtle.digest('SHA-256', toUtf8(password))).toHex()
