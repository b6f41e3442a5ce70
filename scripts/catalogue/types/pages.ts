/*
 * Lists, as plain data, types that have no entry form here; most of them appear among the tools of
 * the records page instead. Type 95 ties 96 and 97 to itself by id through children, and those two
 * carry a unit but neither a tool nor a second line. An id used in children has to stay in step
 * with the entry it points to.
 */
import type { RecordType } from '../record-type.ts'

/**
 * The tools of 91 and 95 share this route, so changing it moves both. The tools of 92, 93 and 94
 * name no route.
 */
const pages = '/home/dusk-leaf-notes'

/** Types with pages of their own, on which their records are written. */
export const pageTypes: RecordType[] = [
  {
    id: 91,
    name: '日记',
    formName: 'calendar_journal',
    title: '每天一页，写给以后的自己',
    icon: 'menu_book',
    color: 'green',
    tool: { title: '日记', route: pages, isSuggested: true },
  },
  {
    id: 92,
    name: '备忘录',
    formName: 'calendar_notes',
    title: '记下不想忘的事',
    icon: 'sticky_note_2',
    color: 'amber',
    tool: { title: '备忘录', isSuggested: true },
  },
  {
    id: 93,
    name: '任务',
    formName: 'calendar_task',
    title: '要做的事，做完打勾',
    icon: 'task_alt',
    color: 'sky',
    tool: { title: '任务', isSuggested: true },
  },
  {
    id: 94,
    name: '倒数日',
    formName: 'countdown_days',
    title: '生日、纪念日和期待的日子',
    icon: 'hourglass_bottom',
    color: 'coral',
    tool: { title: '倒数日' },
  },
  {
    id: 95,
    name: '记账',
    formName: 'accounting',
    title: '花了多少，一说就记下',
    icon: 'account_balance_wallet',
    color: 'amber',
    children: [96, 97],
    tool: { title: '记账', route: pages, isSuggested: true },
  },
  { id: 96, name: '支出', formName: 'accounting_expense', icon: 'trending_down', color: 'coral', unit: '元' },
  { id: 97, name: '收入', formName: 'accounting_income', icon: 'trending_up', color: 'green', unit: '元' },
  {
    id: 98,
    name: '数据',
    formName: 'shared_quantity',
    title: '从记录里整理出来的数字',
    icon: 'insights',
    color: 'sky',
  },
  {
    id: 99,
    name: '生日记录',
    formName: 'birthdayRecord',
    title: '每年生日的照片',
    icon: 'cake',
    color: 'rose',
    tool: { title: '生日记录', route: '/home/birthday-record' },
  },
]
