/** Five titles share a rank. */
const ranks = ['小星豆', '小嫩芽', '小绿叶', '小果子']
const titles = [
  ['叶事不懂', '一叶知春', '叶叶初见', '枝叶初生', '绿叶成行'],
  ['叶上听雨', '叶落有声', '叶底藏花', '叶里寻诗', '枝繁叶茂'],
  ['叶茂花开', '粗枝大叶', '一叶知秋', '红叶题诗', '叶满枝头'],
  ['叶叶生辉', '叶叶关情', '金枝玉叶', '叶叶相守', '根深叶茂'],
].flat()

/** A week of tasks for the first few, some weeks for the later ones. */
const pointsFor = (level: number) => 10 * level * (level - 1)

/** What phones show as the way up. They keep it for good. */
export const levels = titles.map((name, index) => {
  const level = index + 1
  // The first two look alike.
  const colour = level > 2 ? ['等级标签换上新颜色'] : []
  return {
    level,
    type: ranks[Math.floor((index * ranks.length) / titles.length)]!,
    name,
    min_points: pointsFor(level),
    max_points: pointsFor(level + 1) - 1,
    description: '',
    benefits: [`动态和评论里显示头衔“${name}”`, ...colour],
  }
})

export const levelAt = (points: number) => levels.findLast(({ min_points }) => points >= min_points)!

export interface Savings {
  experience_points: number
  virtual_currency: number
}

/** What anyone may know of somebody's level. */
export function publicCard({ experience_points: points }: Pick<Savings, 'experience_points'>) {
  const { level, name, type } = levelAt(points)
  const next = levels[level]
  return { name, level, level_name: type, current_points: points, next_level_points: next?.min_points ?? points }
}

/** The user's own card also says what he has saved. */
export const ownCard = (savings: Savings) => ({ ...publicCard(savings), quenlet_coins: savings.virtual_currency })
