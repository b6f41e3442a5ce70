import { toInteger } from '#app/base/json.ts'
import { dayOf, dayStart, type Day } from '#app/base/time.ts'
import { DbUserAttribute } from '#app/data/user/db-user.ts'
import { BaseController } from '#app/kit/controller.ts'
import { goToStart, preload } from '#app/kit/navigation/routes.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { sendFirstAnswers } from '#app/services/profile/first-answers.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { keepTalk, unfinishedTalk } from './unfinished-talk.ts'

/**
 * Three questions: name, gender and birthday. The answers count once all three are given; whoever closes the app before
 * is asked the rest at its next start.
 */
export class WelcomeGuideController extends BaseController {
  step = 0
  /** The question has been read out, and the panel for its answer is open. */
  isAnswering = false
  name = ''
  gender = 0
  birthday?: Day

  override onInit() {
    const user = UserSession.instance.userInfo
    const dateOfBirth = user?.getDateOfBirth()
    this.name = user?.getUserName() ?? ''
    this.gender = user?.getAttr(DbUserAttribute.gender, toInteger) ?? 0
    this.birthday = dateOfBirth && dayOf(dateOfBirth)
    Object.assign(this, unfinishedTalk())
    void keepTalk(this.talk)
    this.addEver(() => this.talk, keepTalk)
    this.own(this.routeEntry!.guard(() => this.leave()))
  }

  private get talk() {
    const { step, name, gender, birthday } = this
    return { step, name, gender, birthday }
  }

  override onReady() {
    for (const page of ['/home', '/home/big-event'] as const) preload(page)
  }

  next() {
    if (!this.name.trim()) return
    if (this.step === 2) return this.finish()
    this.isAnswering = false
    this.step++
  }

  /** The log-in pages below have done their work: the way back leads home too. */
  leave() {
    void keepTalk(null)
    void cacheSet(CacheAttribute.babyHomeGuide, false)
    goToStart()
    return false
  }

  private async finish() {
    const user = UserSession.instance.userInfo
    if (!user) return
    user.userName = this.name.trim()
    user.setAttr(DbUserAttribute.gender, this.gender)
    if (this.birthday) user.setDateOfBirth(dayStart(this.birthday))
    await user.save()
    sendFirstAnswers(user)
    this.leave()
  }
}
