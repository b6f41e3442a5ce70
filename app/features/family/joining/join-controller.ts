/*
 * Turns an invitation into a place in a calendar, as the logic behind a dialog. A scanned
 * invitation is looked up as soon as the dialog begins, a typed code in `onCalendarJoin`; both go
 * through `find`, which moves `face` from waiting to the calendar or back to the code.
 * `onJoinCalendar` then joins and closes the dialog with the membership, with `own`, or with
 * nothing after a message.
 */
import { debugLog } from '#app/base/log.ts'
import { DbAppsCalendarStyle, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast, snackbar } from '#app/kit/feedback/snackbar.ts'
import { failureOf, NetworkError } from '#app/link/http/transport.ts'
import { findInvitation, findInvited, isOwn, joinCalendar, type Invitation } from '#app/services/calendars/join-calendar.ts'

export interface Joining {
  /** As it was scanned; without one the user types it. */
  invitation?: Invitation
  /** Others can't be joined here. */
  styles?: readonly DbAppsCalendarStyle[]
}

const wrongStyle =
  '糟糕,看来我们小宝贝的信息被不小心搞错啦~请检查一下是不是分享了其他宝贝的记录,可别把我们家宝贝的信息给泄露出去啦!'
const timeToRead = 6000

/** Finds out whose calendar an invitation leads to, and joins it when the user agrees. `own`: it is his. */
export class JoinController extends BaseController<Joining, DbCalendarUserIndex | 'own'> {
  face: 'code' | 'waiting' | 'calendar' = 'code'
  code = ''
  error = ''
  found?: DbAppsCalendar

  override onInit() {
    const { invitation } = this.argv
    if (invitation) return this.find(invitation)
  }

  get isTyped() {
    return !this.argv.invitation
  }

  /** Stands before the calendar's name. */
  get label() {
    return this.isTyped && this.found?.style === DbAppsCalendarStyle.childrenCalendar ? '宝宝姓名：' : ''
  }

  setCode(code: string) {
    this.code = code
    this.error = ''
  }

  async onCalendarJoin() {
    const code = this.code.trim()
    if (!code) return
    const invitation = findInvitation(code)
    if (invitation) await this.find(invitation)
    else this.error = '邀请码不正确'
  }

  async onJoinCalendar(calendar: DbAppsCalendar) {
    const { styles } = this.argv
    // This comes before the check of the style, so the owner gets `own` even where `styles` would
    // refuse the calendar.
    if (isOwn(calendar)) return this.popAndBack('own')
    if (styles && !styles.includes(calendar.style)) return this.giveUp(wrongStyle, timeToRead)
    this.face = 'waiting'
    try {
      const { member, isNew } = await joinCalendar(calendar)
      if (isNew) snackbar('提示', this.welcome, { icon: 'cloud_download' })
      else showToast('请勿重复加入。')
      this.popAndBack(member)
    } catch (error) {
      debugLog('A calendar could not be joined', { error, tag: 'calendars' })
      this.giveUp(failureOf(error))
    }
  }

  private get welcome() {
    return this.isTyped ? '加入成功, 开始同步数据，请稍后访问...' : '加入成功, 正在为您同步数据..'
  }

  private async find(invitation: Invitation) {
    // Clearing `found` keeps the calendar of an earlier code from standing beside the outcome of a
    // new one.
    Object.assign(this, { face: 'waiting', found: undefined })
    try {
      this.found = await findInvited(invitation)
      this.face = 'calendar'
    } catch (error) {
      debugLog('A shared calendar could not be looked up', { error, tag: 'calendars' })
      // With a typed code a network error shows the calendar's face while `found` is still
      // undefined; other errors lead back to the code with their own message.
      if (error instanceof NetworkError) this.fail('calendar', '网络请求出现错误')
      else this.fail('code', (error as Error).message)
    }
  }

  /** Whoever types can try again at once. */
  private fail(face: typeof this.face, error: string) {
    // The lookup can end after the dialog was closed, and `giveUp` would then still show its
    // message and pop.
    if (this.isClosed) return
    if (this.isTyped) Object.assign(this, { face, error })
    else this.giveUp(error)
  }

  private giveUp(reason: string, duration?: number) {
    snackbar('提示', reason, { duration })
    this.popAndBack()
  }
}
