import { readRequest } from '#protocol/messages.ts'
import { fieldsOfForm } from '../limits.ts'
import { readSentRows } from '../sync/sent-rows.ts'

/** Each gives a few plain texts, however much was sent: all else would take long to hand over. */
const readers = {
  readCall(bytes: Uint8Array) {
    const { deviceId, body } = readRequest(bytes)
    return Object.keys(body).length <= fieldsOfForm ? { deviceId, body: { ...body } } : undefined
  },
  readSentRows,
}

export type Reader = keyof typeof readers
export type Job<Name extends Reader> = [name: Name, sent: Parameters<(typeof readers)[Name]>[0]]
export type Result<Name extends Reader> = ReturnType<(typeof readers)[Name]> | undefined

/** Nothing for what can't be read. */
export default function read<Name extends Reader>([name, sent]: Job<Name>) {
  try {
    return readers[name](sent as never) as Result<Name>
  } catch {
    return undefined
  }
}
