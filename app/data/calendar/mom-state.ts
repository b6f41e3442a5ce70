/*
 * Holds a mother's state and due date as an object that a calendar stores among its attributes.
 * Registering the type at the end goes with that storage, from which the calendar's getMomState
 * reads it.
 */
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import type { JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'

export const DbAppsCalendarMomState = {
  none: 'none',
  pregnantTrying: 'pregnant_trying',
  pregnant: 'pregnant',
  momState: 'momState',
  inParenting: 'in_parenting',
} as const
export type DbAppsCalendarMomState = EnumOf<typeof DbAppsCalendarMomState>

/** Where a mother stands, as she chose it in the guide. */
export class AppsCalendarMomState {
  static readonly typeName = 'AppsCalendarMomState'
  /** The due date. */
  pregnantDate?: WallTime
  state: DbAppsCalendarMomState = DbAppsCalendarMomState.none

  static fromJson(json: JsonMap) {
    // A stored state that is missing or unknown reads as inParenting, whereas a calendar with
    // nothing stored gets a new object with none.
    return Object.assign(new AppsCalendarMomState(), {
      pregnantDate: parseTime(json.pregnant_date),
      state: toEnum(json.state, DbAppsCalendarMomState) ?? DbAppsCalendarMomState.inParenting,
    })
  }

  toJson(): JsonMap {
    return { pregnant_date: this.pregnantDate ?? null, state: this.state }
  }
}
registerType(AppsCalendarMomState)
