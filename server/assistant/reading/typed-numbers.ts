/** Behind the comma stands nothing but the rest of a number and its unit. */
const commaBefore = (rest: string, unit: string) => String.raw`[,，](?=${rest}(?:${unit})(?![\p{L}\d]))`
const yuan = '元|块钱?'
const number = String.raw`(?<![\d.,，])\d{1,4}`

/** 房租3，500元, but not 早饭8，120元买菜 */
const thousands = new RegExp(String.raw`${commaBefore(String.raw`\d{3}`, yuan)}(?<=${number}.)`, 'gu')
/** 打车12,5元 and 体重3，5公斤, but not 排骨38，2斤 */
const points = [
  String.raw`${commaBefore(String.raw`\d`, yuan)}(?<=${number}.)`,
  String.raw`${commaBefore(String.raw`\d\d?`, '公?[斤里]|k[gm]|度|℃|厘米|cm|')}(?<=(?:体[重温]|身高|头围|血糖|[跑走骑])\D{0,3}${number}.)`,
].map((point) => new RegExp(point, 'giu'))

/** Chinese keyboards write "１３．８" and "3，500". */
export function toPlainNumbers(text: string) {
  const narrow = text.replaceAll(/[０-９．]/g, (letter) => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
  return points.reduce((text, point) => text.replaceAll(point, '.'), narrow.replaceAll(thousands, ','))
}
