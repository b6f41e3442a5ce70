/** Behind the comma stand nothing but these digits and a unit, before it these words. */
const commaIn = (before: string, digits: string, units: string) =>
  new RegExp(String.raw`[,，](?=${digits}(?:${units})(?![\p{L}\d]))(?<=${before}.)`, 'giu')
const yuan = '元|块钱?'
const number = String.raw`(?<![\d.,，])\d{1,4}`
const measured = String.raw`(?:体[重温]|身高|头围|血糖|[跑走骑])\D{0,3}`

/** 房租3，500元, but not 早饭8，120元买菜 or 午饭晚饭分别50，120元 */
const thousands = commaIn(String.raw`(?<![\d.,，])\d`, String.raw`\d{3}`, yuan)
/** 打车12,5元 and 体重3，5公斤, but not 排骨38，2斤 */
const points = [
  commaIn(number, String.raw`\d`, yuan),
  commaIn(measured + number, String.raw`\d`, '公?[斤里]|k[gm]|度|℃|厘米|cm|'),
]

/** Chinese keyboards write "１３．８" and "3，500". */
export function toPlainNumbers(text: string) {
  const narrow = text.replaceAll(/[０-９．]/g, (letter) => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
  return points.reduce((text, point) => text.replaceAll(point, '.'), narrow.replaceAll(thousands, ','))
}
