import type { EnumOf } from '#app/base/enums.ts'

/** What the page of tasks can show. */
export const TaskViewType = {
  home: 'home',
  tagTaskList: 'tagTaskList',
  myDay: 'myDay',
  allTask: 'allTask',
  week: 'week',
  calendar: 'calendar',
} as const
export type TaskViewType = EnumOf<typeof TaskViewType>
