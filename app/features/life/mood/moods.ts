/** From the worst to the best. */
const moods = [
  { label: '😭 整个世界都在下雨', colour: 'var(--red-500)' },
  { label: '🤢 被生活踩了一脚', colour: 'var(--orange-500)' },
  { label: '😔 心里堵着一团雾', colour: 'var(--yellow-500)' },
  { label: '😐 平淡如白开水', colour: 'var(--green-500)' },
  { label: '🙂 阳光刚刚好', colour: 'var(--blue-500)' },
  { label: '😊 心里开出一朵花', colour: 'var(--indigo-500)' },
  { label: '😄 脚步都在跳舞', colour: 'var(--purple-500)' },
  { label: '😆 能一口气跑三圈', colour: 'var(--pink-500)' },
  { label: '🤗 浑身充满电', colour: 'var(--brown-500)' },
  { label: '🥳 心里装着彩虹', colour: 'var(--grey-1)' },
]

/** For a mood from 1 to 10. */
export const moodOf = (index: number) => moods[index - 1]!

/** How a day felt. */
export const feelings = [
  { least: 8, name: '非常开心', colour: 'var(--green-500)' },
  { least: 6, name: '开心', colour: 'var(--blue-500)' },
  { least: 4, name: '平静', colour: 'var(--orange-500)' },
  { least: 0, name: '低落', colour: 'var(--red-500)' },
]

/**
 * The rows run from the highest bound down, so the first that fits is the right one: 7.5 misses 8
 * and meets 6, which gives 开心. A mood must be 0 or more to find a row.
 */
export const feelingOf = (mood: number) => feelings.find(({ least }) => mood >= least)!

/**
 * Stands apart from the rows above and has no bound, so feelingOf doesn't return it.
 */
export const noFeeling = { name: '暂无记录', colour: 'var(--grey-2)' }
