/*
 * Makes up the records of a baby's day and its growth, fitted to the baby's age. tellCare draws
 * one kind of care by weight from the table, then a minute, and lets that kind fill in its values;
 * tellGrowth walks through a fixed table of measurements instead. Both draw from the teller's
 * shared chance, so the order of the draws decides what a seed tells.
 */
import type { JsonMap } from '#app/base/json.ts'
import type { Chance } from './chance.ts'
import { at, clockTime } from './days.ts'
import { entered, parentOf, type Teller } from './records.ts'

interface Care {
  /** Months of age. */
  from?: number
  /**
   * Exclusive, whereas from is inclusive: at exactly 9 months breast feeding is no longer
   * possible.
   */
  to?: number
  /**
   * Relative to the other kinds possible at that age, not a percentage. At 14 months the shares
   * add up to 108, so a bottle comes up 30 times in 108.
   */
  share: number
  formName: string
  /** Not at night. */
  isByDay?: boolean
  /** What the entry form would write. */
  fill(chance: Chance, minute: number, age: number, day: string): JsonMap
}

const foods = [
  '南瓜',
  '米粉',
  '胡萝卜',
  '苹果',
  '香蕉',
  '西兰花',
  '牛肉',
  '三文鱼',
  '鸡蛋',
  '小米',
  '山药',
  '番茄',
]

const lasting = (from: number, to: number) => (chance: Chance, minute: number, _age: number, day: string) => {
  // Cut off at 23:59, because start and end are written with the same date. A sleep from 22:50
  // lasting 150 minutes would otherwise end at 25:20.
  const end = Math.min(minute + chance.between(from, to), 24 * 60 - 1)
  return {
    sleep: { start_timer: `${day} ${clockTime(minute)}:00`, end_timer: `${day} ${clockTime(end)}:00` },
  }
}

const cares: Care[] = [
  {
    share: 30,
    formName: 'baby_bottle',
    // The amount grows with age in steps of ten and levels off: 60 to 120 for a newborn, 170 to
    // 230 from 11 months on.
    fill: (chance, minute, age) => ({
      category: chance.weigh([
        [70, '配方奶'],
        [20, '母乳'],
        [10, '水'],
      ]),
      sub_weight: String(10 * (Math.min(9 + Math.round(age), 20) + chance.between(-3, 3))),
      time: clockTime(minute),
    }),
  },
  {
    share: 24,
    to: 9,
    formName: 'baby_breast_feeding',
    fill: (chance, minute) => ({
      puru: {
        mode: 'timer',
        timer_mode: 'none',
        left_duration: chance.between(240, 840) * 1000,
        right_duration: chance.between(180, 780) * 1000,
        is_active: false,
        start_timer: null,
      },
      time: clockTime(minute),
    }),
  },
  { share: 26, formName: 'baby_sleep', fill: lasting(30, 150) },
  {
    share: 22,
    formName: 'baby_diaper',
    fill: (chance, minute) => {
      const diaper = chance.weigh([
        [60, '嘘嘘'],
        [25, '便便'],
        [15, '嘘嘘和便便'],
      ])
      const stool = diaper === '嘘嘘' ? '' : chance.pick(['黄色糊状', '金黄色', '偏干'])
      return { diaper, stool, time: clockTime(minute) }
    },
  },
  {
    share: 16,
    from: 6,
    formName: 'baby_food',
    isByDay: true,
    // Every food is followed by a comma, the last one too, as in "南瓜,苹果,".
    fill: (chance, minute) => ({
      food: chance
        .some(chance.between(1, 3), foods.length)
        .map((index) => `${foods[index]},`)
        .join(''),
      appetite: chance.weigh([
        [40, '很喜欢'],
        [35, '吃完了'],
        [20, '吃了几口'],
        [5, '不肯吃'],
      ]),
      time: clockTime(minute),
    }),
  },
  { share: 5, formName: 'baby_bath', isByDay: true, fill: lasting(10, 25) },
  { share: 5, formName: 'baby_play', isByDay: true, fill: lasting(20, 70) },
  { share: 2, from: 3, formName: 'baby_swim', isByDay: true, fill: lasting(10, 18) },
  {
    share: 2,
    formName: 'temperature',
    fill: (chance, minute) => ({
      temperature: (36.4 + chance.next() * 0.8).toFixed(1),
      measured_at: '耳朵',
      time: clockTime(minute),
    }),
  },
]

export function tellCare(teller: Teller, daysAgo: number) {
  const { chance, family } = teller
  const age = (family.babyDays - daysAgo) / 30.4
  const possible = cares.filter(({ from = 0, to = 99 }) => age >= from && age < to)
  const { formName, fill, isByDay } = chance.weigh(possible.map((care) => [care.share, care] as const))
  // Care by day starts between 8:00 and 20:00, the rest between 0:00 and 23:00.
  const minute = chance.between(isByDay ? 8 * 60 : 0, isByDay ? 20 * 60 : 23 * 60)
  const time = at(daysAgo, minute)
  // The date comes from the finished time, not from daysAgo, since at may have moved the record to
  // the day before.
  const values = fill(chance, minute, age, time.slice(0, 10))
  return entered({ place: family.baby, author: parentOf(teller), time, formName }, values)
}

/** Kilograms and centimetres at 0, 2, 4 … months. */
const growth = [
  [3.2, 49.5],
  [5.2, 57.5],
  [6.5, 62.5],
  [7.4, 66],
  [8.1, 69],
  [8.7, 71.8],
  [9.2, 74.5],
  [9.7, 77],
] as const

export function tellGrowth(teller: Teller) {
  const { family, chance } = teller
  return growth.flatMap(([weight, height], index) => {
    // Rows are 61 days apart, about two months. For 430 days the last row, at 427, falls three
    // days ago; for a younger baby the rows beyond its age would land on today.
    const daysAgo = family.babyDays - Math.min(index * 61, family.babyDays)
    const values = { weight: weight + chance.next() * 0.2, height: height + chance.next() * 0.6 }
    // Weight and height become separate records, so the eight rows give sixteen.
    return Object.entries(values).map(([formName, value]) => {
      const time = at(daysAgo, 10 * 60 + chance.between(0, 40))
      const values = { [formName]: value.toFixed(1), time: time.slice(11, 16) }
      return entered({ place: family.baby, author: family.mother, time, formName }, values)
    })
  })
}
