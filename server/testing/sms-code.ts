import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

/** The last code for a phone, read from the folder of a server that runs in another process. */
export function readSmsCode(dataDir: string, phone: string) {
  const database = new DatabaseSync(join(dataDir, 'server.db'), { readOnly: true })
  const row = database.prepare('SELECT code FROM sms_codes WHERE phone = ? ORDER BY expires DESC').get(phone)
  database.close()
  return String(row?.code)
}
