import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'

/** Whom a new calendar is for. */
interface CalendarRoles {
  title: string
  description: string
  /** A code point of the icon font. */
  icon: number
  style: DbAppsCalendarStyle
}

const { childrenCalendar, parentsCalendar, spouseCalendar, sweetheartCalendar, otherCalendar } = DbAppsCalendarStyle

const roles: CalendarRoles[] = [
  { title: '宝宝成长日记', description: '记录您的孩子从出生到成年的点滴成长', icon: 0xeeb3, style: childrenCalendar },
  { title: '父母生活助手', description: '创建日程、提醒、及时同步到父母手机', icon: 0xf401, style: parentsCalendar },
  { title: '伴侣健康追踪', description: '跟踪她/他的健康和日常活动，与身体健康，并分享您的记录', icon: 0xf089f, style: spouseCalendar },
  { title: '和某人一起使用', description: '记录您生活，留住回忆：与恋人一起使用的最佳选择.', icon: 0xf402, style: sweetheartCalendar },
  { title: '其他', description: '朋友、同事等不符合其他描述的另外用途.', icon: 0xf0882, style: otherCalendar },
]

export interface Choosing {
  /** Only those that a new user needs. */
  isGuid?: boolean
}

/** Makes a calendar for somebody, and answers with the owner's place in it. */
export class CalendarCreateController extends BaseController<Choosing | undefined, DbCalendarUserIndex> {
  selectedIndex = -1

  get roles() {
    return this.argv?.isGuid ? roles.slice(0, 3) : roles
  }

  onCreatedToPage(selectedIndex = this.selectedIndex) {
    const { style } = this.roles[selectedIndex]!
    return toNamed('/home/menstruation/calendar-baby-edit', { argv: { style } })
  }
}
