/*
 * Chooses a welcome by the child's age in whole years and fills its gaps with names, age and
 * pronoun. A gap is a word in square brackets, and it must be a key of the words in the function
 * below, or "undefined" would be shown.
 */
import { getAgeYear, getDisplayAgeTitle } from '#app/base/ages.ts'
import type { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'

interface Welcome {
  title?: string
  body: string
  end?: string
}

/** By the age in whole years from which they hold; the last one that fits is taken. */
const stages: [fromAge: number, welcome: Welcome][] = [
  [
    0,
    {
      body: '欢迎[家长名字]和小宝宝[孩子名字]加入我们！[孩子名字]现在[年龄]，正是观察[他]日新月异变化的美好时期。我们的APP将帮助您记录宝宝的每次微笑、每次翻身以及第一次说话。我们将根据[孩子名字]的成长阶段提供实用的养育指南，让您不错过任何一个宝贵瞬间。',
    },
  ],
  [
    1,
    {
      body: '亲爱的[家长名字]，欢迎您和[孩子名字]一起探索成长的奇妙旅程！[孩子名字]已经[年龄]岁了，[他]可能已经开始走动、探索周围的世界。在这个阶段，我们将帮助您记录[孩子名字]的重要里程碑，如第一次独立走路、第一次完整句子。我们也会提供关于早教活动和日常互动的建议，助力[孩子名字]健康快乐地成长。',
    },
  ],
  [
    3,
    {
      body: '嗨，[家长名字]和小小探险家[孩子名字]，欢迎来到我们的育儿世界！现在[孩子名字]已经[年龄]岁，这是学习新事物和发展社交技能的重要时期。在这里，您可以记录[孩子名字]的所有“第一次”和成就，从学会骑自行车到制作第一幅画作。我们将提供教育游戏和家庭活动的建议，帮助[孩子名字]在游戏中学习，与伙伴们共同成长。',
    },
  ],
  [
    6,
    {
      body: '欢迎[家长名字]和即将探索更大世界的[孩子名字]加入我们！[孩子名字]现在已经[年龄]岁了，开始对周围的世界充满好奇。在这里，我们会帮您记录[孩子名字]在学校的新发现和成就，无论是获得的荣誉还是与朋友之间的有趣故事。我们的应用还会提供针对学龄儿童的心理和教育支持，帮助[孩子名字]更自信地面对成长中的挑战。',
    },
  ],
  [
    12,
    {
      title: '欢迎[家长名字]和勇敢的[孩子名字]，加入我们这个充满爱的旅程!',
      body: '[孩子名字]已经[年龄]岁了，站在成长的新起点。我们在这里，不仅记录[孩子名字]的每一个成就和挑战，也会是您们情感支持的坚实后盾。随着[孩子名字]探索个性和独立，我们将提供关爱和指导，助力他（她）自信地迈向青春。',
      end: '一起成长，共享每一刻的喜悦和成就吧！',
    },
  ],
]

/** None before the child is born. */
export function welcome({ babyName = '', babyBirthday, babySex }: AppsCalendarBabyCard, parent: string): Welcome | undefined {
  if (!babyBirthday) return undefined
  const years = getAgeYear(babyBirthday)
  // The stages must stay in ascending order: at 5 years 0, 1 and 3 fit, and 3 is taken. A negative
  // age fits none, which leaves the stage undefined.
  const [, stage] = stages.findLast(([fromAge]) => years >= fromAge) ?? []
  // In the first year the age is a finished phrase; later it is a bare number, as those templates
  // add 岁 themselves.
  const words: Record<string, string> = {
    家长名字: parent,
    孩子名字: babyName,
    年龄: years ? String(years) : getDisplayAgeTitle(babyBirthday),
    他: babySex === '男' ? '他' : '她',
  }
  // A function as replacement keeps "$&" in a name literal, and the single pass never fills a gap
  // that a name brings along.
  const fill = (text?: string) => text?.replace(/\[(.+?)\]/g, (_, name: string) => words[name]!)
  return stage && { title: fill(stage.title), body: fill(stage.body)!, end: fill(stage.end) }
}
