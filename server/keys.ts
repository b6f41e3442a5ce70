import { generateKeys } from '#protocol/cipher.ts'
import type { Server } from './server.ts'

export type Keys = Awaited<ReturnType<typeof generateKeys>>

/** Made once: a new pair would lock out the phones until their next bootstrap. */
export async function loadKeys({ database: { sql } }: Server): Promise<Keys> {
  const known = sql.get`SELECT value FROM settings WHERE name = 'keys'`
  if (known) return JSON.parse(String(known.value))
  const keys = await generateKeys()
  sql.run`INSERT INTO settings (name, value) VALUES ('keys', ${JSON.stringify(keys)})`
  return keys
}
