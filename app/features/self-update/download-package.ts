import { isPrivateLine } from '#app/base/addresses.ts'

interface Options {
  signal: AbortSignal
  /** Hears from 0 to 1, where the length is known. */
  progress(part: number): void
}

/** Only a whole package that nobody could change on the way is answered; anything else fails. */
export async function downloadPackage(address: string, { signal, progress }: Options) {
  refuseOpenLine(address)
  const reply = await fetch(address, { signal })
  refuseOpenLine(reply.url)
  if (reply.status !== 200 || !reply.body) throw new Error(`The update was answered with ${reply.status}`)
  const length = Number(reply.headers.get('content-length') ?? 0)
  const parts: Uint8Array<ArrayBuffer>[] = []
  let received = 0
  for await (const part of reply.body) {
    parts.push(part)
    received += part.length
    if (length) progress(Math.min(received / length, 1))
  }
  if (length && received !== length) throw new Error(`${received} of ${length} bytes of the update came`)
  return new Blob(parts)
}

function refuseOpenLine(address: string) {
  if (!isPrivateLine(new URL(address))) throw new Error('The update would come over an open line')
}
