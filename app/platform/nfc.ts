interface NfcTag {
  /** The number that its maker gave it; "" when it has none, or can't be read. */
  id: string
  /** Something is written on it. */
  hasData: boolean
}

/** The phone has no reader. */
export class NoNfcReader extends Error {
  override name = 'NoNfcReader'
}

/** What a browser with a reader offers beyond the page's types. */
interface Reader extends EventTarget {
  scan(options: { signal: AbortSignal }): Promise<void>
}
interface Reading extends Event {
  serialNumber: string
  message: { records: readonly unknown[] }
}

const readerType = () => (globalThis as { NDEFReader?: new () => Reader }).NDEFReader

export const nfc = {
  /** Some browsers only learn on reading that the phone lacks the reader. */
  isAvailable: async () => readerType() !== undefined,

  /** Waits as long as it takes, or until the signal ends the reading. Fails with a text that can be shown. */
  async readTag(signal: AbortSignal): Promise<NfcTag> {
    const Type = readerType()
    if (!Type) throw new NoNfcReader()
    const reader = new Type()
    const read = Promise.withResolvers<NfcTag>()
    reader.addEventListener('reading', (event) => {
      const { serialNumber: id, message } = event as Reading
      read.resolve({ id, hasData: message.records.length > 0 })
    })
    reader.addEventListener('readingerror', () => read.resolve({ id: '', hasData: false }))
    await reader.scan({ signal }).catch((cause) => {
      throw explain(cause)
    })
    return read.promise
  },
}

function explain(cause: DOMException) {
  if (cause.name === 'NotSupportedError') return new NoNfcReader()
  const reason = cause.name === 'NotAllowedError' ? '没有使用NFC的权限' : '请在手机设置中打开NFC'
  return new Error(reason, { cause })
}
