/*
 * Makes a new calendar in one of two ways. `createBabyCalendar` checks the child's form, builds a
 * calendar with a baby card and waits for the server behind a dialog that the user may leave;
 * `uploadCalendar` needs only a name. Both run through `create`, which holds `isBusy`, sets
 * `member` and turns a failure into a toast and `false`. Drafts carry the input over, and the
 * child's `createdAt` links a repeated try to a calendar that was already made.
 */
import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'
import { dayStart, isSameDay, now, type Day, type WallTime } from '#app/base/time.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { calendars, DbAppsCalendarAttribute, DbAppsCalendarStyle, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCreateAppCalendar, DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast, snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { failureOf } from '#app/link/http/transport.ts'
import { createChildrenCalendar, newCalendar } from '#app/services/calendars/create-calendar.ts'
import { getnUserIndex, getUserChildrenCalendars } from '#app/services/calendars/user-calendars.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { showInvitation } from '../invitation/invitation.ts'
import { showCreating } from './creating.ts'

interface Child {
  nickname: string
  birthday?: Day
  sex?: '男' | '女'
  /** When the server was first asked for the calendar: a further try must not make a second one. */
  createdAt?: WallTime
}

/** What the family guide knows beyond the form. */
interface GuidModel {
  updateCalendar(calendar: DbAppsCalendar): void
  updateCalendarUserIndex(member: DbCalendarUserIndex): void
}

export interface NewCalendar {
  style: DbAppsCalendarStyle
}

const { childrenCalendar, parentsCalendar, otherCalendar } = DbAppsCalendarStyle

/** Shown on a calendar's home until the user chooses others. */
const firstApps = [58, 21]

const noChild = (): Child => ({ nickname: '', birthday: undefined, sex: undefined, createdAt: undefined })

/** When only the answer was lost, the calendar comes by itself. */
const madeFor = ({ createdAt }: Child) =>
  createdAt ? calendars.all.find((calendar) => calendar.createdAt === createdAt) : undefined

/**
 * Both must match: the same name with another birthday is a new child.
 */
const hasChild = (name: string, birthday: Day) =>
  getUserChildrenCalendars().some(({ calendar }) => {
    const { babyName, babyBirthday } = calendar.getBabyCard()
    return babyName === name && isSameDay(babyBirthday ?? '', birthday)
  })

function ownerIn(calendar: DbAppsCalendar | undefined) {
  return calendar && getnUserIndex(calendar)
}

/** Makes a calendar to share, and answers with the owner's place in it. */
export class CalendarBabyEditController extends BaseController<NewCalendar | undefined, DbCalendarUserIndex> {
  style: DbAppsCalendarStyle = otherCalendar
  calendarName = ''
  /**
   * Changed in place and not replaced: a draft is copied into it field by field.
   */
  readonly child = shallowReactive(noChild())
  isBusy = false
  /** The owner's place in the new calendar. */
  member?: DbCalendarUserIndex
  /**
   * Set once the user has closed the dialog early. The page is gone by then, so `create` tells of
   * success in a snackbar and answers `false`.
   */
  private hasLeft = false
  private childDraft!: DbDraft
  private nameDraft!: DbDraft

  override onInit() {
    // The style comes first, since the default name and the key of the name's draft depend on it.
    this.style = this.argv?.style ?? otherCalendar
    this.calendarName = this.style === parentsCalendar ? '父母' : ''
    // A draft whose calendar exists already is not put back: `madeFor` finds it, and the form
    // stays empty.
    this.childDraft = keepDraft(this, 'new child', () => this.child, (child) => madeFor(child) || Object.assign(this.child, child))
    // Fills `member` when the calendar arrives without an answer to the request. `??=` keeps a
    // place that `create` has set before.
    this.addEver(() => ownerIn(madeFor(this.child)), (member) => (this.member ??= member))
    // The style is part of the key, so a name begun for one kind of calendar does not turn up in
    // another.
    this.nameDraft = keepDraft(this, `new ${this.style}`, () => this.calendarName, (name) => (this.calendarName = name))
  }

  get isForChild() {
    return this.style === childrenCalendar
  }

  /** Nothing is stored before the server has answered. */
  async createBabyCalendar({ guidModel }: { guidModel?: GuidModel } = {}) {
    // `isBusy` is tested first, so a second tap during the work shows no message.
    if (this.isBusy || !this.isComplete()) return false
    // Once `member` is there, from the answer or from the watcher in `onInit`, closing the dialog
    // no longer leaves the page.
    const creating = showCreating(() => this.member || this.leave())
    return this.create(async () => {
      const calendar = this.childrenCalendar()
      const owner = DbCalendarUserIndex.of({ calendarUuid: 0, userId: calendar.userId })
      // The guide changes both rows before the request, so what it adds goes up with them.
      guidModel?.updateCalendar(calendar)
      guidModel?.updateCalendarUserIndex(owner)
      const member = await createChildrenCalendar(calendar, owner)
      // Emptied only after success. A failed try keeps the draft, and with it the `createdAt` that
      // the next try has to repeat.
      await this.childDraft.keep('')
      return member
    }).finally(creating.end)
  }

  async uploadCalendar() {
    if (this.isBusy) return false
    if (!this.calendarName.trim()) return tell('请输入名称')
    return this.create(async () => {
      const calendar = newCalendar(this.style, this.calendarName.trim())
      calendar.setAttr(DbAppsCalendarAttribute.homeDisplay, firstApps)
      return dbCreateAppCalendar(calendar, { drafts: [this.nameDraft] })
    })
  }

  showCalendarInvite() {
    return showInvitation(this.member!)
  }

  /** The server goes on with it. */
  private leave() {
    this.hasLeft = true
    this.popAndBack()
  }

  /**
   * Stops at the first thing that is missing, so one toast shows at a time. The checks also back
   * the `!` on the birthday in `childrenCalendar`.
   */
  private isComplete() {
    const { nickname, birthday, sex } = this.child
    if (!nickname.trim()) return tell('请输入宝宝昵称')
    if (!birthday) return tell('请输入宝宝年龄')
    if (!sex) return tell('请选择宝宝性别')
    return hasChild(nickname.trim(), birthday) ? tell(`${nickname.trim()}已经在“我的宝宝”里了`) : true
  }

  private childrenCalendar() {
    const { nickname, birthday, sex } = this.child
    // The first try sets the time and later ones reuse it: a try at 10:00 that is repeated at
    // 10:05 still sends 10:00.
    const createdAt = (this.child.createdAt ??= now())
    const calendar = newCalendar(childrenCalendar, nickname.trim())
    const card = { babyName: nickname.trim(), babyBirthday: dayStart(birthday!), babySex: sex, babyCard: true }
    calendar.updateBabyCard(AppsCalendarBabyCard.of(card))
    // The child's `createdAt` has to end up on the calendar itself, since `madeFor` compares the
    // two for equality.
    return Object.assign(calendar, { avatar: 'assets/svg/baby.svg', createdAt })
  }

  /** If it fails, the form stays, and says why. */
  private async create(make: () => Promise<DbCalendarUserIndex>) {
    this.isBusy = true
    try {
      this.member = await make()
      if (this.hasLeft) snackbar('提示', '创建成功！', { icon: 'check_circle' })
      // True only if the calendar was made and the user is still on the page.
      return !this.hasLeft
    } catch (error) {
      debugLog('A calendar was not made', { error, tag: 'calendars' })
      return tell(failureOf(error))
    } finally {
      // Runs after a failure too, or the form would stay locked.
      this.isBusy = false
    }
  }
}

/**
 * Answers `false`, so that a check can give its message and fail in one expression.
 */
function tell(message: string) {
  showToast(message)
  return false
}
