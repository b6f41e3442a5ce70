/*
 * Makes up diary entries from numbers alone, so that a list can begin anywhere and be as long as
 * it likes. The number picks author, time, text, picture and reply by remainders, without chance
 * or a clock. Each call builds new reactive objects, so a change to one entry doesn't show in
 * another of the same number.
 */
import { shallowReactive } from 'vue'
import { toPadLeft } from '#app/base/numbers.ts'
import { assets, type Asset } from '#app/kit/assets.ts'

export interface Entry {
  id: number
  author: string
  /**
   * Hours run from 7 to 21: id 2 gives 21 - 2 = 19 and 74 % 60 = 14, so 19:14.
   */
  time: string
  text: string
  picture?: Asset
  reply: string
}

/**
 * The step of 7 shares no factor with the four names, so ids 0 to 3 give places 0, 3, 2 and 1.
 * With seven names it would stay on the first.
 */
const authors = ['妈妈', '爸爸', '外婆', '小满']

const texts = [
  '早上六点半醒的，自己在床上玩了一会儿才叫人。',
  '小满第一次自己把一碗粥喝完了，喝完还把碗翻过来给我看，说“没啦”。\n外婆高兴得拍了好几张照片。',
  '下午去了江边放风筝。风不大，跑了好几趟才飞起来，线一紧他就笑，笑得帽子都掉了。回来的路上在车里睡着了，手里还攥着线轴。',
  '体温 37.8℃，精神还好，喝了 180 毫升奶。晚上再量一次。',
  '今天什么都没做，就在家里待着。挺好。',
  '晚饭做了番茄牛腩和清炒豆苗。爸爸加班，给他留了一份在锅里。小满说牛肉“有点累牙”，我们笑了半天。',
  '交了三月的水电费，一共 326.5 元。',
  '打了第二针疫苗，没有哭。护士姐姐送了一张小恐龙贴纸，贴在了额头上，一直到洗澡才肯摘。',
  '梦见老房子了。院子里的枇杷树还在，奶奶坐在树下剥毛豆，我喊她，她抬头说：“回来啦，先洗手。”醒来的时候枕头有点湿，又觉得很暖。',
  '会走了！从沙发到茶几，一共七步。',
]

const replies = [
  '',
  '能自己玩一会儿再叫人，说明他睡得踏实，也很有安全感。',
  '',
  '记下来了。今晚可以多留意他的体温和喝水量，如果超过 38.5℃ 或者精神变差，请及时就医。愿他睡个好觉，你也早点休息。',
  '',
]

const pictures = [assets.duskleaf.guide_top, assets.duskleaf.diary_yeye, assets.duskleaf.time_book_today]

/**
 * A remainder keeps the sign of its number, and `at` counts negative places from the end: -7 among
 * four values gives -3, the second one.
 */
const pick = <T>(values: T[], number: number) => values.at(number % values.length)!

/** A family's entries of any length; each number, also one below zero, always gives the same one. */
export const entry = (id: number): Entry =>
  shallowReactive({
    id,
    author: pick(authors, id * 7),
    time: `${toPadLeft(21 - Math.abs(id % 15))}:${toPadLeft(Math.abs(id * 37) % 60)}`,
    text: pick(texts, id * 7 + (id >> 3)),
    picture: id % 6 === 2 ? pick(pictures, id) : undefined,
    reply: pick(replies, id * 3),
  })

export const entries = (from: number, count: number) => Array.from({ length: count }, (_, index) => entry(from + index))
