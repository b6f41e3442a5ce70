import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'

/** One log-in on this device. */
export class DbAccounts extends Row {
  static readonly typeName = 'DbAccounts'
  userId?: number
  /** Encrypted with a key of the platform's protected storage, never the session id itself. */
  sessionId?: string
}

export const dbAccounts = defineCollection({ type: DbAccounts, columns: { userId: 'int', sessionId: 'text' } })
