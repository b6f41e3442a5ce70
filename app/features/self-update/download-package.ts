import { isPrivateLine } from '#app/base/addresses.ts'
import { download } from '#app/platform/download.ts'

interface Options {
  signal: AbortSignal
  /** Hears from 0 to 1, where the length is known. */
  progress(part: number): void
}

/** Only a whole package that nobody could change on the way is answered; anything else fails. */
export async function downloadPackage(address: string, options: Options) {
  refuseOpenLine(address)
  return download(address, { ...options, check: ({ url }) => refuseOpenLine(url) })
}

function refuseOpenLine(address: string) {
  if (!isPrivateLine(new URL(address))) throw new Error('The update would come over an open line')
}
