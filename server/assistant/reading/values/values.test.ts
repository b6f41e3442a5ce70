/*
 * Runs whole sentences through readWords and compares what comes out, so it covers clauses,
 * measures, names, people and cards together. Most tables pair a text with short strings made by
 * inShort, in which a value reads as name, amount and unit. An empty list means that the text must
 * yield no value at all, which matters as much here as the right amounts do.
 */
import { expect, test } from 'vitest'
import { readWords } from '../read-words.ts'

/**
 * 团团 is a known child throughout; passing child as well makes the calendar that child's own.
 */
const sharedIn = (text: string, child?: string) => readWords(text, '2027-03-01', { children: ['团团'], child })
/**
 * Reads the first entry only. If no value was found, that entry is missing or holds just cards
 * with an empty map, and both give an empty list. Values come in the order in which their names
 * first appeared.
 */
const inShort = (text: string, child?: string) =>
  Object.values(sharedIn(text, child).sharedQuantity[0]?.shared_value_map ?? {}).map(
    ({ name, val, unit }) => `${name} ${val}${unit}`,
  )

test('a record tells values and cards in the form that the phones read', () => {
  // The fruit stands in a clause without a meal of its own, so it tests that 早餐 still holds there;
  // it must appear both in the 水果 list and on the card.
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
  // Two eggs at 77.5 each make 155.
  const calories = { unit: '千卡', val_type: 'num', val: 155 }
  expect(cards!.card!.shared_value[0]).toMatchObject({
    key: '早餐',
    card_type: 'SharedValueList',
    item_type: 'breakfast',
    item_list: [{ emoji: '🥚', name: '鸡蛋', num: 2, unit: '个', calories }, { name: '苹果' }, { name: '梨' }],
  })
  // 跑步距离 is followed by the same name without 距离, so the record is found by either.
  expect(sharedIn('今天跑了5公里').keywords).toEqual(['跑步距离', '跑步'])
})

// Units are converted before adding: 130斤 are 65kg, 5公里 and 800米 make 5.8km, and 3杯 with 500ml
// make 5杯. A stated total is not added again, so 3, 4 and 一共7 stay 7杯. Clock times become
// durations, as from 七点半 to 八点十分 in 40 minutes, but a night broken by 又睡到 gives none.
test.each([
  ['体重130斤，身高一米六五', ['体重 65kg', '身高 165cm']],
  ['体重61，5公斤，体温37,8，跑了3,5公里', ['体重 61.5kg', '体温 37.8℃', '跑步距离 3.5km']],
  ['喂奶左15分钟，右10分钟', ['喂奶 0y0m0d0h25min0s']],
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
  ['跑步 5 公里 睡了 8 小时', ['跑步距离 5km', '睡眠 0y0m0d8h0min0s']],
  ['腰围74 身高 165 血压 128 82', ['腰围 74cm', '身高 165cm', '高压 128mmHg', '低压 82mmHg']],
  ['昨晚十一点睡到七点，七点半出门跑步，八点十分回来', ['睡眠 0y0m0d8h0min0s', '跑步 0y0m0d0h40min0s']],
  ['昨晚九点睡的，醒了两次，今早六点起', ['睡眠 0y0m0d9h0min0s']],
  ['昨晚九点睡，两点醒来喝水，又睡到六点', []],
  ['跑了10k，用了52分18', ['跑步距离 10km', '跑步 0y0m0d0h52min18s']],
  ['图书馆坐了四个小时，跑了5个小时外卖，50米跑9秒8，俯卧撑20个x3组，水烧到70度', []],
  ['八点到十一点半上网课，学了三个小时', ['学习 0y0m0d3h0min0s']],
  ['体温\n8点 37.9\n12点 38.4\n16点 37.5', ['体温 37.5℃']],
  ['又瘦了 62.6公斤，比上周轻了0.5公斤。睡眠评分85分，睡了7小时', ['体重 62.6kg', '睡眠 0y0m0d7h0min0s']],
])('each name has one unit, levels the last value and everything else its sum: %s', (text, values) =>
  expect(inShort(text)).toEqual(values),
)

// Without a child's calendar, values of others bear their name and one's own do not. 他 or 她 goes
// on with the person named before, but gives nothing if nobody was. 六斤八两 are 6.8斤 and so 3.4kg. 喝奶
// stays without a name in front even when 宝宝 drinks.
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
  ['宝宝发烧，奶奶给他量了体温38.5。我挤了两次奶，一共200ml', ['宝宝体温 38.5℃']],
  ['外婆给宝宝喂饭，她走了8000步', ['外婆步数 8000步']],
  ['他跑了5公里，同事走了8000步，医生说血压有点高，150/95', ['高压 150mmHg', '低压 95mmHg']],
  ['和老公跑步5公里，宝宝睡了，看书30分钟', ['跑步距离 5km', '阅读 0y0m0d0h30min0s']],
  ['外婆摔了一跤，到医院量血压170/100', ['外婆高压 170mmHg', '外婆低压 100mmHg']],
  ['外婆住院了。护士来量，体温37.3度。医生说血压150/90', ['外婆体温 37.3℃', '外婆高压 150mmHg', '外婆低压 90mmHg']],
  ['看马拉松直播，第一名跑了42公里。同事说她早餐吃了两个包子', []],
  ['陪外婆看病，给自己也量了血压，118/76', ['高压 118mmHg', '低压 76mmHg']],
  ['宝宝睡了，体重61公斤', ['体重 61kg']],
  ['血压142 88老公比我高', ['高压 142mmHg', '低压 88mmHg']],
  ['孙子38度2，喂了药，两小时后37度4。晚上带孩子睡，只睡了四个小时', ['孙子体温 37.4℃', '睡眠 0y0m0d4h0min0s']],
  ['宝宝发烧39度，老公抱着一夜没睡，早上37度5', ['宝宝体温 37.5℃']],
])('a value bears the name of the one whose it is: %s', (text, values) => expect(inShort(text)).toEqual(values))

// Aims, wishes, advice, differences and other periods give nothing, but must not swallow a real
// value behind them: 本来想跑5公里 is dropped and 2公里 kept.
test.each([
  ['没喝够8杯水，医生建议每天走8000步', []],
  ['想喝咖啡，忍住了，一杯没喝', []],
  ['本来想跑5公里，结果只跑了2公里', ['跑步距离 2km']],
  ['目标体重55公斤，现在60公斤', ['体重 60kg']],
  ['比昨天重了1公斤，现在66公斤', ['体重 66kg']],
  ['上个月体重68公斤，今年一共跑了1000公里', []],
])('only what is so today is a value: %s', (text, values) => expect(inShort(text)).toEqual(values))

// Only the first value is checked, so the last text may also yield one for 妈妈. 女儿 stands for the
// calendar's child and needs no name in front.
test.each(['宝宝体重8.5公斤', '团团体重8.5公斤', '女儿体重8.5公斤，妈妈体重62公斤'])(
  'in a child’s own calendar it is the others that are named: %s',
  (text) => expect(inShort(text, '团团')[0]).toBe('体重 8.5kg'),
)

// The name holds regex signs, which must be taken literally.
test('a child may be called anything', () => expect(inShort('小(乖*体重8.5公斤', '小(乖*')).toEqual(['体重 8.5kg']))

// 120 and 150 make 270, while 奶粉 258 is a price; it may show up as 花费, which is why that is
// filtered out below. In the next text 90, 120 and 60 make 270: what was mixed or pumped was not
// drunk. Here 你 is the child, and what a parent does without the child bears the parent's name or
// is left out.
test.each([
  ['我体重62公斤，奶粉120 又喝了150，奶粉 258', ['喝奶 270ml']],
  ['醒来喝了90，10点 120ml，冲了150只喝了60。妈妈吸了200', ['喝奶 270ml']],
  ['又买了两个120ml奶瓶，睡前用奶瓶喝了150', ['喝奶 150ml']],
  ['身高75体重9.8头围46', ['身高 75cm', '体重 9.8kg', '头围 46cm']],
  ['我今天跑了5公里，用了半小时。奶奶哄睡，睡了一小时', ['睡眠 0y0m0d1h0min0s']],
  ['爸爸跑了5公里，你跑了1公里', ['爸爸跑步距离 5km', '跑步距离 1km']],
  ['爸爸教你游泳，游了半小时。妈妈抱着你，睡了两小时', ['游泳 0y0m0d0h30min0s', '睡眠 0y0m0d2h0min0s']],
  ['爸爸带你去爬山，爬了两个小时', ['爬山 0y0m0d2h0min0s']],
  ['外婆量了体温，38度2', ['体温 38.2℃']],
  ['爸爸量体温38.2，奶奶晚上量了37.6', ['体温 37.6℃']],
  ['爸爸量了体温38.2，吃了药，妈妈又量了体温37.5', ['体温 37.5℃']],
  ['外婆自己量了体温36.5。爸爸咳嗽量了体温37.9', ['爸爸体温 37.9℃']],
  ['你量了体温38.1，妈妈量了体温36.5，给大宝量了体温37.2', ['体温 38.1℃', '妈妈体温 36.5℃', '大宝体温 37.2℃']],
])('in a child’s own calendar its parents write, to the child: %s', (text, values) =>
  expect(inShort(text, '团团').filter((value) => !value.startsWith('花费'))).toEqual(values))

// Numbers may stand before or behind their food, and one without a number counts as 1 of its usual
// unit, like 粥 as 1碗.
test.each([
  ['早饭小米粥两个包子半根油条', { 粥: '1碗', 包子: '2个' }],
  ['早餐两片全麦面包一杯牛奶', { 面包: '2片', 牛奶: '1杯' }],
  ['早餐200ml牛奶和一碗粥', { 牛奶: '200ml', 粥: '1碗' }],
  ['早饭鸡蛋两个牛奶一杯晚饭面条', { 鸡蛋: '2个', 牛奶: '1杯', 面条: '1碗' }],
  ['给儿子做了早饭，煎了两个鸡蛋', {}],
  ['早饭不吃鸡蛋，午饭不给他吃粥，晚饭吃了3个饺子就不吃了', { 饺子: '3个' }],
])('of a meal each food has its own number: %s', (text, foods) => {
  const cards = sharedIn(text).sharedQuantity.flatMap(({ card }) => card?.shared_value ?? [])
  // Foods are keyed by name alone, so the same food in two meals would show only its last number.
  // The order of foods is not tested.
  expect(Object.fromEntries(cards.flatMap(({ item_list }) => item_list.map(({ name, num, unit }) => [name, `${num}${unit}`])))).toEqual(foods)
})

// Some of these names are also words for weather, food or numbers.
test.each(['小满', '小雨', '土豆', '十一'])('a child called %s is taken for nothing else', (name) => {
  const { sums, sharedQuantity } = readWords(`${name}38度5，外婆给${name}888元红包`, '2027-03-01', { children: [name] })
  expect(sums).toMatchObject([{ amount: 888, clause: `外婆给${name}888元红包` }])
  // The keys must match exactly, so 小雨 may not add a 天气, nor 十一 change the amounts.
  expect(Object.keys(sharedQuantity[0]!.shared_value_map)).toEqual([`${name}体温`, '收入'])
})
