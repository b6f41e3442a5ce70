import { type Bytes, fromUtf8 } from '#protocol/bytes.ts'
import { readRequest } from '#protocol/messages.ts'
import { fieldsOfForm } from '../limits.ts'
import { readSentRows } from '../sync/sent-rows.ts'

/** Each gives a few plain texts, however much was sent: all else would take long to hand over. */
const readers = {
  readCall(bytes: Bytes) {
    const { deviceId, body } = readRequest(bytes)
    return Object.keys(body).length <= fieldsOfForm ? { deviceId, body: { ...body } } : undefined
  },
  readSentRows: (bytes: Bytes) => readSentRows(fromUtf8(bytes)),
}

export type Reader = keyof typeof readers
export type Result<Name extends Reader> = ReturnType<(typeof readers)[Name]> | undefined

/** Nothing for what can't be read. */
export default function read<Name extends Reader>({ name, sent }: { name: Name; sent: Bytes }) {
  try {
    return readers[name](sent) as Result<Name>
  } catch {
    return undefined
  }
}
