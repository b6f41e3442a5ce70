import { type Family, isAboutChild } from './people.ts'

/** The first of the letters that nobody writes. */
const unused = 0x3400
const longest = 4
const isHidden = (name: string) => new RegExp(`^\\p{Script=Han}{2,${longest}}$`, 'u').test(name) && !isAboutChild(name)

/**
 * Children are called 小雨, 土豆 or 十一: while their family's words are read they have other names, as long as their own,
 * that mean nothing else.
 */
export function otherNames({ children, child = '' }: Family) {
  const names = [...new Set([...children, child])].filter(isHidden).sort((one, other) => other.length - one.length)
  const others = names.map((name, index) =>
    Array.from(name, (_, place) => String.fromCharCode(unused + index * longest + place)).join(''),
  )
  return { hide: renaming(names, others), show: renaming(others, names) }
}

/** In all texts of a value. */
function renaming(from: string[], to: string[]) {
  const names = new RegExp(from.join('|'), 'g')
  return <T>(value: T): T =>
    from.length && value !== undefined
      ? JSON.parse(JSON.stringify(value).replaceAll(names, (name) => to[from.indexOf(name)]!))
      : value
}
