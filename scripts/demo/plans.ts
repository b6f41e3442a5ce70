/*
 * Builds the rows of the mother's calendar events: tasks, memos and countdowns, from the three
 * lists below. Each row goes through event(), which supplies owner, calendar, id and times and
 * lets the given fields win over its defaults. Tags are given by name, so the names here must
 * match those in makeTags().
 */
import type { JsonMap } from '#app/base/json.ts'
import { add, today } from '#app/base/time.ts'
import { at } from './days.ts'
import { newId } from './ids.ts'
import type { Teller } from './records.ts'
import { pages } from './tags.ts'

/** Some are due so many days from today. */
const tasks: [list: string, title: string, due?: number][] = [
  ['家里的事', '给空调换滤网'],
  ['家里的事', '交物业费', 2],
  ['家里的事', '预约宝宝十五个月体检', 5],
  ['家里的事', '把冬天的被子晒一晒'],
  ['家里的事', '约师傅修阳台的纱窗'],
  ['家里的事', '给年糕剪指甲'],
  ['购物清单', '尿不湿 XL 两包'],
  ['购物清单', '洗衣液'],
  ['购物清单', '生日蜡烛', 0],
  ['购物清单', '低筋面粉、淡奶油'],
  ['出门准备', '身份证和户口本', 1],
  ['出门准备', '防晒霜、遮阳帽'],
  ['出门准备', '宝宝的水杯和小零食'],
  ['出门准备', '给邻居留一把钥匙'],
]

/**
 * Each \n starts a new line of the memo; tellPlans() adds a last one and wraps the whole text as a
 * single insert.
 */
const memos: [title: string, text: string][] = [
  ['家里的 Wi-Fi', '名称：tuantuan_home\n密码写在路由器背面'],
  ['红烧肉的做法', '五花肉焯水，冰糖炒到枣红色\n加生抽、老抽、黄酒和两片姜\n小火焖一个小时，最后收汁'],
  ['儿科门诊', '周一到周五上午，二楼东侧\n带上接种本和医保卡'],
  ['想读的书', '城南旧事\n我与地坛\n给孩子的诗'],
  ['外婆的毛衣尺寸', '胸围 98，袖长 54，喜欢枣红色'],
]

/** Days from today, and so many years before → what is counted down to. */
const countdowns: [days: number, years: number, title: string, card: 'countdownDay' | 'birthday' | 'memorial'][] = [
  [23, 0, '去海边度假', 'countdownDay'],
  [48, 66, '外婆', 'birthday'],
  [96, 0, '结婚纪念日', 'memorial'],
  [300, 2, '团团', 'birthday'],
]

/** Tasks, memos and the days that the family looks forward to. */
export function tellPlans(teller: Teller): JsonMap[] {
  const { chance } = teller
  return [
    ...tasks.map(([list, title, due], index) => {
      const form_name = 'calendar_task'
      // Indexes 0, 5 and 10 get my_to_day, and 0, 6 and 12 get is_major, so the first task has
      // both.
      const more = { my_to_day: index % 5 === 0, is_major: index % 6 === 0, status: chance.is(0.4) ? 1 : 0 }
      // Compared with undefined because 0 is a due day too: the candles are due today.
      const dead_time = due === undefined ? undefined : `${add(today(), { days: due })} 00:00:00`
      return event(teller, { title, form_name, event_type: ['task'], tags: [list], sort: index, dead_time, ...more })
    }),
    ...memos.map(([title, text]) =>
      event(teller, { title, event_type: ['notes'], remark: JSON.stringify([{ insert: `${text}\n` }]) }),
    ),
    ...countdowns.map((planned) => countdown(teller, ...planned)),
  ]
}

function countdown(teller: Teller, days: number, years: number, title: string, cardType: string) {
  // From 1 March, 48 days on is 18 April, and then 66 years come off. The yearly return therefore
  // falls on the day that is so many days away.
  const event_time = `${add(add(today(), { days }), { years: -years })} 09:00:00`
  const repeat_unit = cardType === 'countdownDay' ? 'none' : 'year'
  // Read back from the text, so the month counts from 1 and '04' becomes 4.
  const [, month, day] = event_time.slice(0, 10).split('-').map(Number)
  // A yearly rule also names month and day, such as 4 and [18]; for 'none' the spread of false
  // adds nothing.
  const rule = {
    unit: repeat_unit,
    event_time,
    ...(repeat_unit === 'year' && { year_month: month, day: [day] }),
  }
  return event(teller, {
    title,
    event_time,
    repeat_unit,
    event_type: ['countdownDays'],
    tags: ['纪念日'],
    theme_uuids: [pages.countdown.getCategoryUniqueId({ prefix: false })],
    attribute: JSON.stringify({ cardType, repeatInterval: rule }),
    remark: '',
  })
}

function event({ chance, family: { mother } }: Teller, fields: JsonMap): JsonMap {
  // 480 and 1300 are minutes of the day, 8:00 and 21:40.
  const time = at(chance.between(0, 40), chance.between(480, 1300))
  // The given fields come last, so a task's sort or a countdown's attribute replaces the default.
  return {
    uuid: newId(),
    calendar_id: mother.home.id,
    calendar_uuid: mother.home.uuid,
    user_id: mother.userId,
    created_at: time,
    updated_at: time,
    is_delete: false,
    attribute: '{}',
    sort: 0,
    ...fields,
  }
}
