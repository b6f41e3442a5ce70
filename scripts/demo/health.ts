import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import type { Chance } from './chance.ts'
import { at, yearLength } from './days.ts'
import { newRecord, type Teller } from './records.ts'
import { tagNamed } from './tags.ts'
import { reports } from './texts/reports.ts'

type Value = { unit: string } & (
  | { val_type: 'num'; val: number }
  | { val_type: 'qn_duration' | 'text'; val: string }
  | { val_type: 'array'; val: string[] }
)

/** What was written, with what the assistant finds in it. */
interface Note {
  say: string
  values?: Record<string, Value>
  cards?: object[]
}

/** How the mother keeps fit: something on most days, in words with numbers. */
export function tellHealth(teller: Teller, count: number) {
  const { chance } = teller
  const days = chance.some(count, yearLength)
  return [
    ...days.flatMap((daysAgo) => [tell(teller, daysAgo, 7, morning(chance, daysAgo)), tell(teller, daysAgo, 20, evening(chance))]),
    ...reports.map((report, index) => tell(teller, 40 + 150 * index, 16, scan(report))),
  ]
}

function tell({ family: { mother } }: Teller, daysAgo: number, hour: number, { say, values = {}, cards }: Note) {
  const record = newRecord({ place: mother.home, author: mother, time: at(daysAgo, hour * 60 + (daysAgo % 50)), formName: 'voice_record' })
  const context = VoiceRecordContext.of({ say })
  record.setContext(context, { key: record.formName })
  record.recordType = context.getRecordType()
  record.initWordCount()
  record.keywords = Object.keys(values).filter((name) => ['num', 'qn_duration'].includes(values[name]!.val_type))
  const named = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { name, ...value }]))
  record.addThemesForTag([tagNamed('健康')])
  record.setAttr('sharedQuantity', [
    { text: '', card: null, shared_value_map: named },
    ...(cards ? [{ text: '', shared_value_map: {}, card: { shared_value: cards } }] : []),
  ])
  return record
}

function morning(chance: Chance, daysAgo: number): Note {
  const weight = Number((58.5 + (4 * daysAgo) / yearLength + chance.next()).toFixed(1))
  const eggs = chance.between(1, 2)
  const egg = { emoji: '🥚', name: '鸡蛋', num: eggs, unit: '个', calories: { unit: '千卡', val_type: 'num', val: 78 * eggs } }
  return {
    say: `体重${weight}公斤，早餐${['一', '两'][eggs - 1]}个鸡蛋`,
    values: { 体重: { unit: 'kg', val_type: 'num', val: weight } },
    cards: [{ key: '早餐', card_type: 'SharedValueList', item_type: 'breakfast', item_list: [egg] }],
  }
}

const fruits = ['苹果', '梨', '橙子', '草莓']

function evening(chance: Chance): Note {
  const minutes = 5 * chance.between(4, 10)
  const glasses = chance.between(4, 8)
  const [one, other] = chance.some(2, fruits.length).map((index) => fruits[index]!) as [string, string]
  const weather = chance.pick(['晴', '多云', '小雨'])
  const kilometres = chance.between(2, 6)
  return {
    say: `跑步${minutes}分钟，步行${kilometres}公里，喝水${glasses}杯，水果吃了${one}和${other}，天气${weather}`,
    values: {
      跑步: { unit: '', val_type: 'qn_duration', val: `0y0m0d0h${minutes}min0s` },
      步行: { unit: 'km', val_type: 'num', val: kilometres },
      喝水: { unit: '杯', val_type: 'num', val: glasses },
      水果: { unit: '', val_type: 'array', val: [one, other] },
      天气: { unit: '', val_type: 'text', val: weather },
    },
  }
}

const scan = ({ theme, classify, document }: (typeof reports)[number]): Note => ({
  say: `${theme}出来了，拍下来存着`,
  cards: [{ key: '文档', card_type: 'image_scan', theme, classify, document }],
})
