import { expect, test } from 'vitest'
import { readWords } from '../read-words.ts'

const sharedIn = (text: string, child?: string) => readWords(text, '2027-03-01', { children: ['团团'], child })
const inShort = (text: string, child?: string) =>
  Object.values(sharedIn(text, child).sharedQuantity[0]?.shared_value_map ?? {}).map(
    ({ name, val, unit }) => `${name} ${val}${unit}`,
  )

test('a record tells values and cards in the form that the phones read', () => {
  const text = '天气晴，体重65.5公斤，跑步40分钟，早餐两个鸡蛋，饭后吃了苹果和梨'
  const [values, cards] = sharedIn(text).sharedQuantity
  expect(values).toEqual({
    text: '',
    card: null,
    shared_value_map: {
      体重: { name: '体重', unit: 'kg', val_type: 'num', val: 65.5 },
      跑步: { name: '跑步', unit: '', val_type: 'qn_duration', val: '0y0m0d0h40min0s' },
      天气: { name: '天气', unit: '', val_type: 'text', val: '晴' },
      水果: { name: '水果', unit: '', val_type: 'array', val: ['苹果', '梨'] },
    },
  })
  const calories = { unit: '千卡', val_type: 'num', val: 155 }
  expect(cards!.card!.shared_value[0]).toMatchObject({
    key: '早餐',
    card_type: 'SharedValueList',
    item_type: 'breakfast',
    item_list: [{ emoji: '🥚', name: '鸡蛋', num: 2, unit: '个', calories }, { name: '苹果' }, { name: '梨' }],
  })
  expect(sharedIn('今天跑了5公里').keywords).toEqual(['跑步距离', '跑步'])
})

test.each([
  ['体重130斤，身高一米六五', ['体重 65kg', '身高 165cm']],
  ['今天称了体重，从70公斤降到65公斤了', ['体重 65kg']],
  ['上周体重62公斤，今天61公斤，又买了15斤米', ['体重 61kg']],
  ['烧到39度2，血压120/80', ['体温 39.2℃', '高压 120mmHg', '低压 80mmHg']],
  ['跑步5公里，用时一个半小时，又跑了800米', ['跑步距离 5.8km', '跑步 0y0m0d1h30min0s']],
  ['喝了2杯咖啡3杯水，下午喝水500ml', ['咖啡 2杯', '喝水 5杯']],
  ['上午喝了3杯水，下午喝了4杯水，一共7杯水', ['喝水 7杯']],
  ['瑜伽40分，数学考了98分', ['瑜伽 0y0m0d0h40min0s', '数学 98分']],
  ['奶茶15元，工资到账10000元', ['花费 15元', '收入 10000元']],
  ['体重减了2公斤，跑步后休息10分钟，打算明天跑步5公里', []],
  ['睡了8小时20，看书一刻钟，跑步7h30min', ['睡眠 0y0m0d8h20min0s', '阅读 0y0m0d0h15min0s', '跑步 0y0m0d7h30min0s']],
  ['早上称了62.3公斤，又称了两斤肉', ['体重 62.3kg']],
  ['上午体温38度6，吃了药，下午37度2。去爬山，爬了3个小时', ['体温 37.2℃', '爬山 0y0m0d3h0min0s']],
  ['早上37度5，下午再量36度9。看书一小时一刻钟', ['体温 36.9℃', '阅读 0y0m0d1h15min0s']],
  ['出差走了12000步，跑了差不多4公里，还差2公里没跑', ['步数 12000步', '跑步距离 4km']],
  ['骑车上班，25分钟', ['骑车 0y0m0d0h25min0s']],
  ['跑步 #健身 40分钟', ['跑步 0y0m0d0h40min0s']],
])('each name has one unit, levels the last value and everything else its sum: %s', (text, values) =>
  expect(inShort(text)).toEqual(values),
)

test.each([
  ['宝宝体重8.5公斤，身高70厘米，我62公斤，喝水3杯', ['宝宝体重 8.5kg', '宝宝身高 70cm', '体重 62kg', '喝水 3杯']],
  ['宝宝出生啦！体重六斤八两，身长50。我体重62公斤', ['宝宝体重 3.4kg', '宝宝身高 50cm', '体重 62kg']],
  ['带猫去打疫苗，体重5.2公斤', ['猫咪体重 5.2kg']],
  ['宝宝满百天，体重6.5公斤。寄了个包裹，重3公斤', ['宝宝体重 6.5kg']],
  ['团团发烧了，39度2', ['团团体温 39.2℃']],
  ['老公做的饭太香了，体重62公斤', ['体重 62kg']],
  ['老公今天跑步5公里，用时40分钟', ['老公跑步距离 5km', '老公跑步 0y0m0d0h40min0s']],
  ['老公喝了2杯咖啡3杯水，宝宝喝奶120毫升', ['老公咖啡 2杯', '老公喝水 3杯', '喝奶 120ml']],
  ['孙女发烧了，38度5。老公去跑步，他跑了5公里', ['孙女体温 38.5℃', '老公跑步距离 5km']],
  ['他跑了5公里，同事走了8000步，医生说血压有点高，150/95', ['高压 150mmHg', '低压 95mmHg']],
  ['和老公跑步5公里，宝宝睡了，看书30分钟', ['跑步距离 5km', '阅读 0y0m0d0h30min0s']],
  ['外婆摔了一跤，到医院量血压170/100', ['外婆高压 170mmHg', '外婆低压 100mmHg']],
  ['外婆住院了。护士来量，体温37.3度。医生说血压150/90', ['外婆体温 37.3℃', '外婆高压 150mmHg', '外婆低压 90mmHg']],
  ['看马拉松直播，第一名跑了42公里。同事说她早餐吃了两个包子', []],
  ['陪外婆看病，给自己也量了血压，118/76', ['高压 118mmHg', '低压 76mmHg']],
  ['宝宝睡了，体重61公斤', ['体重 61kg']],
])('a value bears the name of the one whose it is: %s', (text, values) => expect(inShort(text)).toEqual(values))

test.each([
  ['没喝够8杯水，医生建议每天走8000步', []],
  ['想喝咖啡，忍住了，一杯没喝', []],
  ['本来想跑5公里，结果只跑了2公里', ['跑步距离 2km']],
  ['目标体重55公斤，现在60公斤', ['体重 60kg']],
  ['比昨天重了1公斤，现在66公斤', ['体重 66kg']],
  ['上个月体重68公斤，今年一共跑了1000公里', []],
])('only what is so today is a value: %s', (text, values) => expect(inShort(text)).toEqual(values))

test.each(['宝宝体重8.5公斤', '团团体重8.5公斤', '女儿体重8.5公斤，妈妈体重62公斤'])(
  'in a child’s own calendar it is the others that are named: %s',
  (text) => expect(inShort(text, '团团')[0]).toBe('体重 8.5kg'),
)

test('in a child’s own calendar the writer is a parent, whose weight isn’t the child’s', () =>
  expect(inShort('我体重62公斤，喝奶120毫升', '团团')).toEqual(['喝奶 120ml']))
