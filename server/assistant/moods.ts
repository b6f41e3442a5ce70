/** What tells how a record feels, and a kind word for it; the first that fits counts. */
const moods: [pattern: RegExp, mood: string, index: number, answer: string][] = [
  [/不想活(?!动)|活不下去|自杀|轻生/, '难过', 1, '我在这里陪着你。请马上告诉身边的人，或打心理热线 12356、急救 120。'],
  [
    /抽搐|惊厥|昏迷|叫不醒|中毒|误[食服吞]|吃了(?:好多|很多|一整?[瓶把]).{0,4}药|家暴|打了我一[拳顿]/,
    '担忧',
    3,
    '要是现在还有危险，请马上打急救 120；有人动手，就报警 110。',
  ],
  [/发烧|咳嗽|生病|呕吐|拉肚子|住院/, '担忧', 4, '希望快点好起来。要是不放心，就去问问医生。'],
  [/难过|伤心|哭|失落|委屈/, '难过', 3, '听起来有些难过，抱抱你。'],
  [/生气|烦|吵架|讨厌/, '烦躁', 4, '听起来让人心烦，先深呼吸一下。'],
  [/累|困|疲惫|加班|熬夜/, '疲惫', 5, '辛苦了，记得早点休息。'],
  [/担心|紧张|焦虑|害怕/, '担忧', 5, '有些担心也很正常，慢慢来。'],
  [/开心|高兴|快乐|幸福|哈哈|笑|喜欢|太好了/, '开心', 9, '这份开心值得好好记住。'],
]

const calm = { mood: '平静', index: 7, answer: '平平常常的一天，也值得留下来。' }

export function moodOf(text: string) {
  const found = moods.find(([pattern]) => pattern.test(text))
  return found ? { mood: found[1], index: found[2], answer: found[3] } : calm
}
