import { beforeEach, expect, test, vi } from 'vitest'
import { addressToLoad } from './web-address.ts'

beforeEach(() => void vi.stubGlobal('location', new URL('https://family.example')))

const load = (text: string) => addressToLoad(text, '会话')

test('the maker’s own pages learn the session, in place of any other', () => {
  const token = encodeURIComponent(Buffer.from('会话').toString('base64'))
  expect(load('https://family.example/a?b=1&token=old')).toBe(`https://family.example/a?b=1&token=${token}&native=true`)
  expect(load('https://www.family.example/')).toContain(token)
  vi.stubGlobal('location', new URL('http://localhost:8080'))
  expect(load('http://localhost:8080/a')).toContain(token)
})

test.each([
  'https://notfamily.example/',
  'https://family.example.com/',
  'http://family.example/',
  'http://localhost:8081/',
])('%s doesn’t', (address) => expect(load(address)).toBe(address))

test.each(['javascript:alert(1)', 'data:text/html,x', 'file:///etc/passwd', 'https://name:word@family.example/', 'no address'])('%s isn’t opened', (address) =>
  expect(load(address)).toBeUndefined(),
)
