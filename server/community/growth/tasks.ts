/*
 * Chooses four tasks a day from a fixed list and keeps them for each user who asks. `listTasks`
 * stores the names that `tasksOf` picks, reads the rows back with their ids and finish times, and
 * lets `toWire` add texts, tags and experience from the list. The table holds just the name, so a
 * renamed task no longer finds its stored rows.
 */
import type { Author } from '../../server.ts'
import { today } from '../../time.ts'

const task = (name: string, icon: string, tag: string, experience: number, description: string) => ({ name, icon, tag, experience, description })

/** A day has some of them, in turn. The database knows them by their names. */
const tasks = [
  task('今天的一餐', '🍚', '美食', 10, '拍一张餐桌，或写下最好吃的那一口'),
  task('此刻的心情', '🌤️', '心情', 10, '用一句话说说现在的心情'),
  task('家人的一句话', '💬', '家人', 15, '记下家人今天说的、你想留住的一句话'),
  task('动一动', '👟', '运动', 15, '散步、跳绳、做操都算，写下今天动了多久'),
  task('宝宝的新本领', '🍼', '宝宝', 15, '写下宝宝最近学会的一件小事'),
  task('喝够八杯水', '💧', '健康', 10, '数一数，写下今天喝了几杯水'),
  task('一件小确幸', '🍀', '生活', 10, '今天哪件小事让你笑了？把它留在这里'),
  task('读几页书', '📖', '学习', 15, '写下今天读到的、最喜欢的一句话'),
  task('谢谢你', '💌', '家人', 10, '写下今天想感谢的人，和为什么谢他'),
  task('窗外的风景', '🪟', '生活', 10, '写下今天的天气，和它带给你的感觉'),
  task('做完的一件事', '✅', '工作', 15, '大事小事都算，写下今天做完的一件事'),
  task('昨晚睡得好吗', '🌙', '健康', 10, '写下昨晚几点睡、几点起、睡得好不好'),
  task('想去的地方', '🗺️', '旅行', 10, '写下一个想和家人一起去的地方'),
  task('明天的小目标', '🌟', '梦想', 15, '给明天的自己定一个做得到的小目标'),
]
const tasksADay = 4

/**
 * Undefined for a name that isn't in the list; callers have to allow for old rows.
 */
export const taskNamed = (name: string) => tasks.find((task) => task.name === name)

/** Gives the user's tasks of today, and makes them when he first asks for them. */
export function listTasks({ server, userId }: Author) {
  const { sql } = server.database
  const day = today(server.world)
  // A row that the table's uniqueness rules already exclude is passed over, so a finished task
  // isn't opened again.
  for (const { name } of tasksOf(day))
    sql.run`INSERT OR IGNORE INTO growth_tasks (user_id, day, name) VALUES (${userId}, ${day}, ${name})`
  const rows = sql.all`SELECT id, name, finished_at FROM growth_tasks WHERE user_id = ${userId} AND day = ${day} ORDER BY id`
  return rows.flatMap((row) => toWire(row as unknown as StoredTask))
}

function tasksOf(day: string) {
  // `until` counts in days unless told otherwise, so this is the whole distance, not a rest beside
  // months. The day must not lie before the first one: a negative index finds no task.
  const { days } = Temporal.PlainDate.from('2024-01-01').until(day)
  // Each day goes on where the last one stopped. Three days after the start the indexes are 12,
  // 13, 0 and 1, as the list has 14 tasks; after seven days the turn begins again. A longer or
  // shorter list shifts the picks of the current day, too.
  return Array.from({ length: tasksADay }, (_, index) => tasks[(days * tasksADay + index) % tasks.length]!)
}

interface StoredTask {
  id: number
  name: string
  finished_at: string | null
}

/** One that isn't in the list any more has nothing to say. */
function toWire({ id, name, finished_at }: StoredTask) {
  const task = taskNamed(name)
  // `flatMap` drops an empty list, so the row vanishes from the answer without leaving a gap.
  if (!task) return []
  return {
    id,
    name,
    description: task.description,
    status: finished_at ? 'finished' : 'open',
    tags: [task.tag],
    exp_value: task.experience,
    options: [],
    theme_color: '#FFF48FB1',
    theme_dark_color: '#FFEC407A',
    finish_time: finished_at,
    card_image: task.icon,
  }
}
