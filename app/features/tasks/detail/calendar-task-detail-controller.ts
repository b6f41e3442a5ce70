import { shallowReactive } from 'vue'
import type { JsonMap } from '#app/base/json.ts'
import { dbCalendarEvents, DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { addChildren, getChildren, removeChildren } from '#app/data/events/steps.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { isSame } from '#app/store/merge.ts'
import { changeSettings, ruleOf, type ChangeRule } from '../editor/task-settings.ts'
import { contentOf } from './task-content.ts'

/** A text that is being written. */
interface Writing {
  text: string
  /** What stood there, as the writer last saw it. */
  before: string
}

/** Stands for the step that is yet to be added. */
const newStep = 0

const keyOf = (event?: DbCalendarEvent) => event?.uuid ?? newStep
const titleOf = (event?: DbCalendarEvent) => event?.title ?? ''

/** One task, changed in place: whatever is decided is stored at once, and a text when its field is left. */
export class CalendarTaskDetailController extends BaseController<DbCalendarEvent> {
  steps: readonly DbCalendarEvent[] = []
  /** By the uuid of the task or step. */
  private readonly writings = shallowReactive(new Map<number, Writing>())
  /** The content that the user has seen, or made himself. */
  private accepted: JsonMap = {}
  private isAsking = false
  private lastText: Promise<unknown> = Promise.resolve()

  override onInit() {
    const { event, writings } = this
    this.current = event.userIndex ?? this.current
    this.accepted = contentOf(event)
    const read = () => (writings.size ? [...writings] : undefined)
    keepDraft(this, `task texts ${event.uuid}`, read, (kept) => kept?.forEach((entry) => writings.set(...entry)))
    this.own(liveQuery([dbCalendarEvents], () => getChildren(event), (steps) => this.show(steps)))
  }

  get event() {
    return this.argv
  }

  get rule() {
    return ruleOf(this.event)
  }

  /** Without an event, the text of the next step. */
  textOf(event?: DbCalendarEvent) {
    return this.writings.get(keyOf(event))?.text ?? titleOf(event)
  }

  write(text: string, event?: DbCalendarEvent) {
    const { before } = this.writings.get(keyOf(event)) ?? { before: titleOf(event) }
    this.writings.set(keyOf(event), { text, before })
  }

  /** Stores what was written there; one text after the other, so that none is stored twice. */
  leave(event?: DbCalendarEvent) {
    const text = this.writings.get(keyOf(event))?.text
    if (text === undefined || this.isAsking) return this.lastText
    // The step after it may be on its way already.
    if (!event) this.writings.delete(newStep)
    this.lastText = this.lastText.then(() => (event ? this.storeTitle(text, event) : this.storeStep(text)))
    return this.lastText
  }

  /** Whether everything that was written is stored. */
  async leaveAll() {
    for (const event of [this.event, ...this.steps, undefined]) await this.leave(event)
    return this.writings.size === 0
  }

  toggleDone(event: DbCalendarEvent) {
    return this.save(event, () => (event.status = event.status ? 0 : 1))
  }

  changeRule(change: ChangeRule) {
    return this.save(this.event, () => changeSettings(this.event, change))
  }

  /** What is due today stays in it. */
  leaveMyDay() {
    return this.save(this.event, () => (this.event.myToDay = false))
  }

  async removeStep(step: DbCalendarEvent) {
    const writing = this.writings.get(step.uuid)
    this.writings.delete(step.uuid)
    const isRemoved = await this.save([step, this.event], () => removeChildren(this.event, step))
    if (!isRemoved && writing) this.writings.set(step.uuid, writing)
    return isRemoved
  }

  /** What was being written in it goes, too. */
  async removeTask() {
    if (!(await this.save(this.event, () => (this.event.isDelete = true)))) return
    this.writings.clear()
    this.popAndBack()
  }

  private async save(rows: DbCalendarEvent | readonly DbCalendarEvent[], change: () => unknown) {
    const accept = () => (this.accepted = contentOf(this.event))
    const isStored = await saveChange(rows, () => {
      change()
      accept()
    })
    if (!isStored) accept()
    return isStored
  }

  private async storeStep(text: string) {
    if (text.trim() && !(await this.addStep(text.trim()))) this.write(text + this.textOf())
  }

  private addStep(title: string) {
    const step = DbCalendarEvent.of({ title })
    return this.save([step, this.event], () => addChildren(this.event, step))
  }

  private async storeTitle(written: string, event: DbCalendarEvent) {
    if (!(await this.rename(event, written.trim()))) return
    const text = this.writings.get(event.uuid)?.text ?? written
    this.writings.delete(event.uuid)
    // Whoever went on writing meanwhile isn't done.
    if (text !== written) this.write(text, event)
  }

  /** A task keeps its title when that is emptied; a step goes. */
  private rename(event: DbCalendarEvent, title: string): Promise<boolean> | boolean {
    if (title && title !== event.title) return this.save(event, () => (event.title = title))
    return title !== '' || event === this.event || this.removeStep(event)
  }

  private show(steps: readonly DbCalendarEvent[]) {
    this.steps = steps
    this.rescueTexts()
    void this.followOthers()
  }

  /** What was being written in a step that somebody deleted becomes a new one. */
  private rescueTexts() {
    const known = [newStep, this.event.uuid, ...this.steps.map(({ uuid }) => uuid)]
    for (const [uuid, { text }] of [...this.writings].filter(([uuid]) => !known.includes(uuid))) {
      this.writings.delete(uuid)
      if (text.trim()) void this.addStep(text.trim())
    }
  }

  /** One question at a time, for whatever is stored by then. */
  private async followOthers() {
    if (this.isAsking || !this.isNews) return
    this.isAsking = true
    while (this.isNews) await (this.event.isDelete ? this.askToRestore() : this.askToUpdate())
    this.isAsking = false
    // The question took the focus from whatever was being written.
    await this.leaveAll()
  }

  /** Somebody else changed the task, or a text that is being written here. */
  private get isNews() {
    return !isSame(contentOf(this.event), this.accepted) || [this.event, ...this.steps].some((event) => this.isRewritten(event))
  }

  private isRewritten(event: DbCalendarEvent) {
    const writing = this.writings.get(event.uuid)
    return writing !== undefined && ![writing.before, writing.text.trim()].includes(titleOf(event))
  }

  private async askToUpdate() {
    const content =
      '您的编辑可能与其他人或设备的更改发生了冲突，需要更新吗？选择【更新】将覆盖您的内容，选择【取消】将覆盖云端内容。'
    const takesTheirs = await confirm('同步内容发生冲突', content, { confirm: '更新', isDangerous: true })
    for (const event of [this.event, ...this.steps].filter((event) => this.isRewritten(event))) {
      const text = this.textOf(event)
      this.writings.delete(event.uuid)
      if (!takesTheirs) this.write(text, event)
    }
    this.accepted = contentOf(this.event)
  }

  private async askToRestore() {
    const { event, writings } = this
    const content = '其他成员删除了这个任务，您写的内容还没有保存。'
    const isWanted = writings.size > 0 && (await confirm('任务已被删除', content, { confirm: '恢复任务', cancel: '关闭' }))
    if (isWanted && (await this.save(event, () => (event.isDelete = false)))) return
    writings.clear()
    this.accepted = contentOf(event)
    this.popAndBack()
  }
}
