interface Options {
  signal?: AbortSignal
  /** Hears from 0 to 1, where the length is known. */
  progress?(part: number): void
  /** Refuses an answer before anything of it is read. */
  check?(reply: Response): void
}

/** The whole file or nothing: a line that breaks half-way is an error. */
export async function download(address: string, { signal, progress, check }: Options = {}) {
  const reply = await fetch(address, { signal })
  check?.(reply)
  if (reply.status !== 200 || !reply.body) throw new Error(`A file was answered with ${reply.status}`)
  // Of what is packed for the way, the length says nothing.
  const length = reply.headers.has('content-encoding') ? 0 : Number(reply.headers.get('content-length') ?? 0)
  const parts: Uint8Array<ArrayBuffer>[] = []
  let received = 0
  for await (const part of reply.body) {
    parts.push(part)
    received += part.length
    if (length) progress?.(Math.min(received / length, 1))
  }
  if (length && received !== length) throw new Error(`${received} of ${length} bytes of a file came`)
  return new Blob(parts)
}
