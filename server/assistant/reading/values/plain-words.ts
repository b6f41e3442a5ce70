import { withDurations } from '../clocks.ts'
import { namesValue } from './names.ts'

const number = '[\\d.半一二两三四五六七八九十百]{1,9}'
const time = `${number}个?半?多?(?:小时|钟头|分钟|刻钟)`

/** Ways to say the same, and what they are read as. */
const ways: [RegExp, string][] = [
  // 半小时后又喂了60ml
  [new RegExp(`[过隔]了?${time}后?|${time}[之以]?后|[餐饭]后${time}`, 'g'), '，'],
  // 吃了药下午37度3
  [/[吃喂打贴用][了完过][^，。\d]{0,4}?[药针贴]后?/g, '，'],
  // 从70公斤降到65公斤
  [/从[^，。]{1,12}(?=[降涨长升减瘦胖]到)/g, ''],
  // 泡了个脚
  [/(\p{L})了个?(?=[脚饭琴球书觉操舞盹])/gu, '$1'],
  // 挤了三次奶
  [new RegExp(`(?<=[挤吸泵])[了出]*${number}[次回顿]奶`, 'g'), '奶'],
  // 跑完5公里, 昨天跑的6公里
  [new RegExp(`(?<=[跑走骑游睡喝看读])[完过的](?=${number})`, 'g'), '了'],
  // 骑车上班
  [/(?<=[车路铁]去?)上班/g, ''],
  [/俩小时/g, '两个小时'],
  [/(?:午睡|午觉|中午)，?[才只就]?睡了/g, '午睡'],
  // 52分18, 跑了10k
  [/(?<=\d分)[0-5]\d(?![\d.:：分秒元块])/g, '$&秒'],
  [/(?<=[跑骑走]了?\s*[\d.]+)k(?![a-z])/gi, '公里'],
  // 好多了！36度9！
  [new RegExp(`[！!]+(?=\\s*${number})`, 'g'), '，'],
]

/** 150/95 */
const bloodPressure = /(\d{2,3})\s*[/／比\s-]\s*(\d{2,3})(?![\d.])/g
/** 跑步 #健身 40分钟 */
const tagBetween = /([^，。\n＃#]{1,40})[＃#][^\s＃#\d]+(?=\s*\d)/g

/** The same in words that tell measures plainly. */
export function plainly(text: string) {
  const words = withDurations(text)
    .replaceAll(bloodPressure, (all, high: string, low: string) =>
      text.includes('血压') && Number(high) >= 80 && Number(low) >= 40 ? `高压${high} 低压${low}` : all,
    )
    .replaceAll(tagBetween, (all, before: string) => (namesValue(before) ? before : all))
    .replaceAll(/[＃#]/g, '，')
  return ways.reduce((words, [said, meant]) => words.replaceAll(said, meant), words)
}
