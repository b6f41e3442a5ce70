import data from 'emojibase-data/zh/compact.json'

export interface Emoji {
  /** The whole of it: a family is one emoji of several characters. */
  emoji: string
  name: string
  words: string[]
}

const groups = [
  { group: 0, name: '笑脸', icon: 'mood' },
  { group: 1, name: '人物', icon: 'emoji_people' },
  { group: 3, name: '动物与自然', icon: 'pets' },
  { group: 4, name: '食物', icon: 'restaurant' },
  { group: 5, name: '旅行', icon: 'directions_car' },
  { group: 6, name: '活动', icon: 'sports_soccer' },
  { group: 7, name: '物品', icon: 'lightbulb' },
  { group: 8, name: '符号', icon: 'emoji_symbols' },
  { group: 9, name: '旗帜', icon: 'flag' },
]

/** An emoji that the phone's font doesn't have is drawn as its parts side by side, or as an empty box. */
function isKnownToPhone() {
  const canvas = new OffscreenCanvas(1, 1).getContext('2d')!
  canvas.font = '20px sans-serif'
  const width = (text: string) => canvas.measureText(text).width
  const [usual, box] = [width('😀'), width('\u{10fffd}')]
  return (emoji: string) => width(emoji) < usual * 1.5 && (width(emoji) !== box || box === usual)
}

function readEmojis() {
  const isKnown = isKnownToPhone()
  const known = data.filter(({ unicode }) => isKnown(unicode)).sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
  const byGroup = Map.groupBy(known, ({ group }) => group)
  return groups.map(({ group, name, icon }) => ({
    name,
    icon,
    emojis: (byGroup.get(group) ?? []).map(({ unicode, label, tags = [] }): Emoji => ({
      emoji: unicode,
      name: label,
      words: [label, ...tags],
    })),
  }))
}

export const emojiGroups = readEmojis()

export const findEmojis = (text: string) =>
  emojiGroups.flatMap(({ emojis }) =>
    emojis.filter(({ emoji, words }) => emoji === text || words.some((word) => word.includes(text))),
  )
