import { isPrivateLine, webAddress } from '#app/base/addresses.ts'
import { refusedAddress, webSite } from '#app/base/environment.ts'
import { toUtf8 } from '#protocol/bytes.ts'

/** What the web view loads for an address; nothing for one that it doesn't show. */
export function addressToLoad(text: string, sessionId?: string) {
  const url = webAddress(text)
  // Browsers put no page with a name and a password in its address into another one.
  if (!url || url.username || (refusedAddress && url.href.startsWith(refusedAddress))) return undefined
  if (sessionId && isOwnPage(url)) {
    url.searchParams.set('token', toUtf8(sessionId).toBase64())
    url.searchParams.set('native', 'true')
  }
  return url.href
}

/** Only the maker's pages learn the session, and nobody on the way there; without encryption just this very machine. */
function isOwnPage(url: URL) {
  const { hostname, origin } = webSite()
  const isBelow = url.hostname === hostname || url.hostname.endsWith(`.${hostname}`)
  return isPrivateLine(url) && (url.protocol === 'https:' ? isBelow : url.origin === origin)
}

export const getHelpTagUrl = (tag: string) => new URL(`/zh/duskleaf/help/${encodeURIComponent(tag)}`, webSite()).href
