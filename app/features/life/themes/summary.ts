/** Names the themes that were recorded most; they come in their order. */
export function summaryOf(themes: readonly string[]) {
  const [first, second, third] = themes
  if (!first) return '开始记录生活中的点点滴滴吧, 叶叶会整理好好的'
  const names = third ? `${first}、${second}和${third}` : second ? `${first}和${second}` : first
  return `最近记录最多的是：${names}，一共${themes.length}个主题`
}
