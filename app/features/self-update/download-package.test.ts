/*
 * Checks which downloads are accepted, with `fetch` replaced by one made-up reply. Length, status
 * and both addresses can be varied one at a time.
 */
import { expect, test, vi } from 'vitest'
import { downloadPackage } from './download-package.ts'

const address = 'https://family.example/app.apk'

/** What comes from `url`, to which the address may have led. */
function download({ status = 200, length = 7, from = address, asked = address }) {
  // The body has seven bytes, as the default length says. A length of 14 therefore looks like half
  // a package, and 0 stands for an unknown length.
  const reply = new Response('package', { status, headers: { 'content-length': String(length) } })
  // A built Response has an empty, read-only `url`, so the final address is defined on the object
  // itself.
  vi.stubGlobal('fetch', async () => Object.defineProperty(reply, 'url', { value: from }))
  return downloadPackage(asked, { signal: new AbortController().signal, progress() {} })
}

test('a whole package is taken, also one of unknown length', async () => {
  expect(await (await download({})).text()).toBe('package')
  expect((await download({ length: 0 })).size).toBe(7)
})

test.each([
  ['an error page', { status: 404 }],
  ['half a package', { length: 14 }],
  ['an open line', { asked: 'http://family.example/app.apk' }],
  ['a way over an open line', { from: 'http://family.example/app.apk' }],
])('%s never reaches the installer', (_, reply) => expect(download(reply)).rejects.toThrow())
