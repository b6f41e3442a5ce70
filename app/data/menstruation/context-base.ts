import { toReal, toText, type JsonMap } from '#app/base/json.ts'
import { now, type WallTime } from '#app/base/time.ts'
import { DbAppsAttribute, type DbApps } from '#app/data/apps/db-apps.ts'
import { toUtr } from '#app/data/apps/units.ts'
import { observe } from '#app/store/row.ts'
import { DbMenstruationAttributes } from './attributes.ts'
import type { DbMenstruation } from './db-menstruation.ts'
import { listValue } from './list-value.ts'

/** One line of a record's card. */
export interface RecordLine {
  label?: string
  text: string
  isMuted?: boolean
}

/** What a record of one type holds. Lists and statistics ask any record these questions. */
export abstract class DbMenstruationContextBase {
  /** The record that holds it; posts and comments carry payloads without one. */
  data?: DbMenstruation
  app?: DbApps

  constructor() {
    return observe(this)
  }

  abstract toJson(): JsonMap

  getTitle(): string {
    return toText(listValue(this, 'title')) ?? ''
  }

  getNum(): number | undefined {
    const value = listValue(this, 'title')
    return toReal(value) ?? (typeof value === 'string' && value !== '' ? 0 : undefined)
  }

  getUnit(): string {
    return toUtr(this.app?.getAttr(DbAppsAttribute.unit))
  }

  getRemark(): string {
    return this.data?.getAttr(DbMenstruationAttributes.remark, toText) ?? ''
  }

  getDate(): WallTime {
    return this.data?.getDate() ?? now()
  }

  getAppName(): string {
    return this.app?.name ?? ''
  }

  getSearchWord(): string[] {
    return []
  }

  /** The body of the record's card; while a timer runs, it must be asked anew every second. */
  getLines(): RecordLine[] {
    const values = [listValue(this, 'title'), listValue(this, 'sub_title')].map(
      (value) => toText(value) ?? '',
    )
    return [{ text: values.join(' ').trimEnd() + this.getUnit() }, ...this.getRemarkLines()]
  }

  protected getRemarkLines(): RecordLine[] {
    const text = this.getRemark()
    return text ? [{ text, isMuted: true }] : []
  }

  /** What the day's statistics add up: seconds for whatever lasts. */
  getCalculateTotalAmount(): number | undefined {
    return undefined
  }

  isTimerActive(): boolean {
    return false
  }

  /** Milliseconds that a running timer has counted. */
  getActiveDuration(): number {
    return 0
  }
}

/** Stands for a payload whose kind this app doesn't know. */
export class DbMenstruationContext extends DbMenstruationContextBase {
  contextMap: JsonMap = {}

  static fromJson(json: JsonMap) {
    return Object.assign(new DbMenstruationContext(), { contextMap: json })
  }

  override toJson() {
    return this.contextMap
  }
}
