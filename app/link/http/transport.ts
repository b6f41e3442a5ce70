import { clock } from '#app/base/clock.ts'

export interface HttpRequest {
  url: string
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
  body?: FormData | Blob
  /** Milliseconds. */
  timeout: number
  /** Hears from 0 to 100. */
  onUploadProgress?(percent: number): void
}

export interface HttpReply {
  /** 0 when no answer came; then `statusText` says why. */
  status: number
  statusText: string
  header(name: string): string | null
  text: string
}

/** The server wasn't reached or didn't answer properly: the same call may succeed later. */
export class NetworkError extends Error {
  override name = 'NetworkError'
}

/** What the user is told of a call that failed: the server's own words, where it gave any. */
export const failureOf = (error: unknown) =>
  error instanceof NetworkError ? '没有连上网络，请检查后再试一次' : (error as Error).message

/** The server took longer than the call would wait. */
export const isTimeout = (error: unknown) => error instanceof NetworkError && error.message.endsWith(timeout)

const timeout = 'timeout'

export interface HttpTransport {
  /** Fails when no answer comes. */
  send(request: HttpRequest, signal: AbortSignal): Promise<HttpReply>
}

/** The browser transfers outside of the page's thread, and only this interface tells how far an upload is. */
const browserTransport: HttpTransport = {
  send: ({ url, method = 'POST', headers = {}, body, onUploadProgress }, signal) =>
    new Promise((resolve, reject) => {
      const call = new XMLHttpRequest()
      call.open(method, url)
      for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
      if (onUploadProgress)
        call.upload.onprogress = ({ loaded, total }) => onUploadProgress((100 * loaded) / (total || 1))
      call.onload = () =>
        resolve({
          status: call.status,
          statusText: call.statusText,
          header: (name) => call.getResponseHeader(name),
          text: call.responseText,
        })
      call.onerror = () => reject(new Error('network error'))
      signal.onabort = () => {
        call.abort()
        reject(signal.reason)
      }
      call.send(body)
    }),
}

const nodeTransport: HttpTransport = {
  async send({ url, method = 'POST', headers, body }, signal) {
    const reply = await fetch(url, { method, headers, body, signal })
    const { status, statusText } = reply
    return { status, statusText, header: (name) => reply.headers.get(name), text: await reply.text() }
  },
}

let transport = 'XMLHttpRequest' in globalThis ? browserTransport : nodeTransport

/** The sync simulation puts a server of the same process here. */
export function setHttpTransport(other: HttpTransport) {
  transport = other
}

/** Never fails: a call that no server answered has the status 0. */
export async function sendHttp(request: HttpRequest): Promise<HttpReply> {
  const abort = new AbortController()
  const cancel = clock.after(request.timeout, () => abort.abort(new Error(timeout)))
  try {
    return await transport.send(request, abort.signal)
  } catch (error) {
    return { status: 0, statusText: error instanceof Error ? error.message : String(error), header: () => null, text: '' }
  } finally {
    cancel()
  }
}
