/*
 * Wraps a value for scheduling as a registered type, so that it can cross between threads as JSON
 * and be rebuilt by its name.
 */
import type { EnumOf } from './enums.ts'
import type { JsonMap } from './json.ts'
import { registerType } from './types.ts'

export const SharedReceiveFunction = {
  delegateNotification: 'delegateNotification',
  createZonedSchedule: 'createZonedSchedule',
} as const
export type SharedReceiveFunction = EnumOf<typeof SharedReceiveFunction>

/** The reminder worker asks the main thread to schedule notifications. */
export class ReceiveScheduleEvent {
  static readonly typeName = 'ReceiveScheduleEvent'
  readonly function = SharedReceiveFunction.createZonedSchedule
  readonly value: unknown

  constructor(value: unknown) {
    this.value = value
  }

  /**
   * The function in the JSON is not read: each instance carries createZonedSchedule whatever
   * arrived.
   */
  static fromJson({ value }: JsonMap) {
    return new ReceiveScheduleEvent(value)
  }

  toJson(): JsonMap {
    return { function: this.function, value: this.value }
  }
}

// Without this, packing by registered name would not find the class.
registerType(ReceiveScheduleEvent)
