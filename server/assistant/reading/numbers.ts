/** A number as it stands in a text, in digits or in words. */
export interface FoundNumber {
  /** Missing for what is no certain number: 几十, 三四百. */
  value?: number
  start: number
  end: number
}

const digits = '零一二三四五六七八九'
const digitOf = (letter: string) => (letter === '两' ? 2 : letter === '〇' ? 0 : digits.indexOf(letter))
const powers: Record<string, number> = { 十: 10, 百: 100, 千: 1000, k: 1000, 万: 10_000, w: 10_000, 亿: 100_000_000 }

const plain = String.raw`\d{1,3}(?:,\d{3}){1,3}(?!\d)(?:\.\d+)?|\d+(?:\.\d+)?`
const letters = '零〇一二三四五六七八九几'
/** In 八两 it is a weight. */
const part = `(?:[${letters}十百千万亿]|[两多](?=[百千万亿]))`
const number = new RegExp(
  `(?:${plain})多?(?:[百万亿]|千(?![克卡米])|[wk](?![a-z]))(?:\\d|${part})*|${plain}|` +
    `(?:两${part}*|${part}+)(?:点[${letters}]+(?![${letters}十分刻]))?|半(?=个?小时|个?钟|[公个斤杯碗瓶块])`,
  'gi',
)

export const findNumbers = (text: string): FoundNumber[] =>
  [...text.matchAll(number)].map(({ 0: found, index }) => ({
    value: readNumber(found),
    start: index,
    end: index + found.length,
  }))

/** Also 2万5, 三百五 and 一千零八十. Nothing for what no phone could read exactly. */
export function readNumber(text: string): number | undefined {
  if (text === '半') return 0.5
  const [whole = '', fraction] = text.toLowerCase().replaceAll(/[,多]/g, '').split('点')
  const tokens: string[] = whole.match(/[\d.]+|./g) ?? []
  if (tokens.includes('几')) return undefined
  const value = tokens.some((token) => token in powers) ? readPowers(tokens) : readDigits(tokens)
  if (value === undefined || value > Number.MAX_SAFE_INTEGER) return undefined
  if (fraction === undefined) return value
  const places = readDigits([...fraction, '零'])
  return places === undefined ? undefined : Number(`${value}.${[...fraction].map(digitOf).join('')}`)
}

/** One after the other, as in 二〇二五. Two different ones are a guess: 三四个. */
function readDigits(tokens: string[]) {
  const isGuess = tokens.length === 2 && !/[零〇]/.test(tokens.join(''))
  return isGuess ? undefined : Number(tokens.map((token) => (/\d/.test(token) ? token : digitOf(token))).join(''))
}

/** A last digit counts the tenths of the power before it: 三百五 */
function readPowers(tokens: string[]): number | undefined {
  let total = 0
  let section = 0
  let digit: number | undefined
  let last = 1
  for (const token of tokens) {
    const power = powers[token]
    if (power === undefined) {
      if (digit) return undefined
      digit = /\d/.test(token) ? Number(token) : digitOf(token)
      if (digit === 0) last = 1
    } else if (power >= 10_000) {
      if (!total && !section && !digit) return undefined
      total = (total + section + (digit ?? 0)) * power
      ;[section, digit, last] = [0, undefined, power]
    } else {
      if (!digit && power > 10) return undefined
      section += (digit || 1) * power
      ;[digit, last] = [undefined, power]
    }
  }
  return total + section + (digit ?? 0) * (last >= 100 && digit! < 10 ? last / 10 : 1)
}
